/** More suggestions than anybody reads would only slow the typing. */
const most = 100;

const plain = (text: string) => text.replaceAll(' ', '').toLowerCase();

/** Finds choices by their texts, whatever their spaces and capitals; made once, it is quick for very many. */
export function findChoices<T>(choices: readonly T[], textOf: (choice: T) => string) {
  const texts = choices.map(choice => plain(textOf(choice)));
  return {
    /** First the choices that begin with the text, then those that hold it; and how many more there are. */
    like(text: string) {
      const part = plain(text);
      const begin: T[] = [];
      const hold: T[] = [];
      texts.forEach((text, at) => {
        const place = text.indexOf(part);
        if (place >= 0) (place ? hold : begin).push(choices[at]);
      });
      const found = [...begin, ...hold];
      return { shown: found.slice(0, most), more: Math.max(found.length - most, 0) };
    },
    /** The choice that the text names in full. */
    named: (text: string): T | undefined =>
      choices.find(choice => textOf(choice) === text) ?? choices[texts.indexOf(plain(text))],
  };
}
