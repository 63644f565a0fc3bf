/** Showing more matches would slow down typing. */
const maxMatches = 100;

const normalize = (text: string) => text.replaceAll(' ', '').toLowerCase();

/**
 * Prepares a list of choices for searching by text, ignoring spaces and case. We normalize the texts up front, so that
 * searching stays fast with tens of thousands of choices.
 */
export function createChoiceSearch<T>(choices: readonly T[], textOf: (choice: T) => string) {
  const normalizedTexts = choices.map(choice => normalize(textOf(choice)));
  return {
    /**
     * Finds the choices that contain the text. Those that start with it come first. `shown` is capped, and
     * `hiddenCount` says how many matches were left out.
     */
    findMatches(text: string) {
      const searchText = normalize(text);
      const startingMatches: T[] = [];
      const otherMatches: T[] = [];
      normalizedTexts.forEach((choiceText, i) => {
        const position = choiceText.indexOf(searchText);
        if (position === 0) startingMatches.push(choices[i]);
        else if (position > 0) otherMatches.push(choices[i]);
      });
      const matches = [...startingMatches, ...otherMatches];
      return { shown: matches.slice(0, maxMatches), hiddenCount: Math.max(matches.length - maxMatches, 0) };
    },
    /**
     * Returns the choice with exactly this text. If there's none, falls back to one that differs only in spaces and
     * case.
     */
    findExact(text: string): T | undefined {
      const searchText = normalize(text);
      return (
        choices.find(choice => textOf(choice) === text) ?? choices.find((_, i) => normalizedTexts[i] === searchText)
      );
    },
  };
}
