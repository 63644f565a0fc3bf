/** More suggestions would make typing slow. */
const maxMatches = 100;

const normalize = (text: string) => text.replaceAll(' ', '').toLowerCase();

/**
 * Returns functions that search the choices by their texts, ignoring spaces and case. The texts are normalized only
 * once, so searching is fast for tens of thousands of choices.
 */
export function createChoiceSearch<T>(choices: readonly T[], textOf: (choice: T) => string) {
  const normalizedTexts = choices.map(choice => normalize(textOf(choice)));
  return {
    /**
     * Returns the first choices that contain the text, and the number of further ones. Choices that start with the text
     * come first.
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
    /** Returns the choice with exactly this text, or otherwise one whose text differs only in spaces and case. */
    findExact(text: string): T | undefined {
      const searchText = normalize(text);
      return (
        choices.find(choice => textOf(choice) === text) ?? choices.find((_, i) => normalizedTexts[i] === searchText)
      );
    },
  };
}
