import { inject, signal, Signal, WritableSignal } from '@angular/core';
import { Dialogs } from '@app/services/dialogs';
import { Request } from '@app/services/server/request';
import { Answers } from '../answers';

interface CollectOptions<T extends Record<keyof T, string>> {
  /** What is typed for each line, and how it is called. The rest of it comes with the server's answer. */
  typed: Partial<Record<keyof T & string, string>>;
  /** Said when nothing was typed. */
  empty: string;
  /** Said when a line holds the same number already. */
  twice: string;
  /** Asks the server about a line; any answer but one of `refused`, shown in the words there, is a yes. */
  check?: {
    request: (line: T) => Request;
    refused: Record<string, string>;
    /** The line as the server knows it, and nothing from an answer that is none. Without it the answer is a list. */
    found?: (answer: object) => T | undefined;
  };
}

/** Lines that the user types one by one, to be sent together; `app-collection` shows them. */
export interface Collection<T> {
  readonly typed: Partial<Record<keyof T & string, string>>;
  readonly lines: Signal<readonly T[]>;
  /** Whether a line is typed that is not among the others yet: whoever saves now would lose it. */
  readonly isTyping: WritableSignal<boolean>;
  /** Tells whether the line was taken. */
  add(line: T): Promise<boolean>;
  remove(line: T): void;
}

export function collect<T extends Record<keyof T, string>>({
  typed,
  empty,
  twice,
  check,
}: CollectOptions<T>): Collection<T> {
  const answers = inject(Answers);
  const dialogs = inject(Dialogs);
  const lines = signal<readonly T[]>([]);
  const names = Object.keys(typed) as (keyof T)[];
  const isHeld = (line: T) => lines().some(held => names.some(name => held[name] === line[name]));

  const ask = async ({ request, refused, ...check }: NonNullable<CollectOptions<T>['check']>, line: T) => {
    const found =
      check.found ?? ((answer: object) => (Array.isArray(answer) && !answer.includes(null) ? line : undefined));
    const { accepted, value } = await answers.send<object>(request(line), {
      accepted: {
        when: (answer, word) => [answer].flat().length > 0 && !Object.hasOwn(refused, word) && !!found(answer),
        say: '',
      },
      refused,
      loader: false,
    });
    return accepted ? found(value!) : undefined;
  };

  return {
    typed,
    lines,
    isTyping: signal(false),
    async add(line) {
      const problem = names.some(name => !line[name]) ? empty : isHeld(line) ? twice : '';
      if (problem) {
        await dialogs.showConfirm(problem);
        return false;
      }
      const good = check ? await ask(check, line) : line;
      if (!good) return false;
      // Typed in another way, it may be a number that is here already.
      if (isHeld(good)) {
        await dialogs.showConfirm(twice);
        return false;
      }
      lines.update(lines => [...lines, good]);
      return true;
    },
    remove: line => lines.update(lines => lines.filter(held => held !== line)),
  };
}
