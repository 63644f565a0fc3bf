import { computed, inject, signal, Signal, WritableSignal } from '@angular/core';
import { noResponseText } from '@app/services/dialogs';
import { Request } from '@app/services/server/request';
import { ServerActions, refusalText } from '../server-actions';

interface CollectOptions<T extends Record<keyof T, string>> {
  /** What is typed for each line, and how it is called. The rest of it comes with the server's answer. */
  fields: Partial<Record<keyof T & string, string>>;
  /** Said when something of a line was not typed. */
  missingMessage: string;
  /** Said when a line holds the same number already. */
  duplicateMessage: string;
  /** Asks the server about a line; any answer but one of `refused`, shown in the words there, is a yes. */
  check?: {
    request: (line: T) => Request;
    refused: Record<string, string>;
    /** The line as the server knows it, and nothing from an answer that is none. Without it the answer is a list. */
    toLine?: (answer: object) => T | undefined;
  };
}

/** Why a line was not taken. Without an answer it may be a good one. */
interface Refusal {
  text: string;
  mayBeGood?: true;
}

/** Lines that the user types one by one, to be sent together; `app-collection` shows them. */
export interface Collection<T> extends Pick<CollectOptions<Record<keyof T, string>>, 'fields' | 'missingMessage'> {
  readonly lines: Signal<readonly T[]>;
  /** Whether a line was taken, even if all were removed again. */
  readonly hasBegun: Signal<boolean>;
  /** Whether a line is typed that was neither taken nor refused yet: whoever saves now would lose it. */
  readonly isTyping: WritableSignal<boolean>;
  /** How many lines are being checked. */
  readonly waiting: Signal<number>;
  /** Takes a line when those before it have been checked, or tells why not. */
  add(line: T): Promise<Refusal | undefined>;
  /** Waits for the lines that are being checked, and tells whether all were taken. */
  checked(): Promise<boolean>;
  remove(line: T): void;
}

export function collect<T extends Record<keyof T, string>>({
  fields,
  missingMessage,
  duplicateMessage,
  check,
}: CollectOptions<T>): Collection<T> {
  const serverActions = inject(ServerActions);
  const lines = signal<readonly T[]>([]);
  const hasBegun = signal(false);
  const checks = signal<readonly Promise<Refusal | undefined>[]>([]);
  const names = Object.keys(fields) as (keyof T)[];

  /** The number that another line has too. */
  const heldOf = (line: T) => names.find(name => lines().some(held => held[name] === line[name]));

  const take = async (line: T): Promise<Refusal | undefined> => {
    const refuse = (reason: string, name = names[0]) => ({ text: `${reason}\n${line[name]}` });
    let held = heldOf(line);
    if (held) return refuse(duplicateMessage, held);
    let good = line;
    if (check) {
      const { request, refused } = check;
      const found =
        check.toLine ?? ((answer: object) => (Array.isArray(answer) && !answer.includes(null) ? line : undefined));
      const { accepted, text, value } = await serverActions.send<object>(request(line), {
        accepted: {
          isSuccess: (answer, word) => [answer].flat().length > 0 && !Object.hasOwn(refused, word) && !!found(answer),
          message: '',
        },
        refused: '',
        noResponse: '',
        safeToRepeat: true,
        loader: false,
      });
      if (text === undefined) return { ...refuse(noResponseText), mayBeGood: true };
      if (!accepted) return refuse(refusalText(text, refused));
      good = found(value!)!;
      // Typed in another way, it may be a number that is here already.
      held = heldOf(good);
      if (held) return refuse(duplicateMessage, held);
    }
    lines.update(lines => [...lines, good]);
    hasBegun.set(true);
    return undefined;
  };

  return {
    fields,
    missingMessage,
    lines,
    hasBegun,
    isTyping: signal(false),
    waiting: computed(() => checks().length),
    add(line) {
      const former = checks().at(-1);
      const taking = Promise.resolve(former)
        .then(() => take(line))
        .finally(() => checks.update(checks => checks.filter(each => each !== taking)));
      checks.update(checks => [...checks, taking]);
      return taking;
    },
    checked: async () => (await Promise.all(checks())).every(refusal => !refusal),
    remove: line => lines.update(lines => lines.filter(held => held !== line)),
  };
}
