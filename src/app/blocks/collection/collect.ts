import { computed, inject, signal, Signal, WritableSignal } from '@angular/core';
import { noResponseText } from '@app/services/dialogs';
import { Request } from '@app/services/server/request';
import { ServerActions, getRefusalMessage } from '../server-actions';

interface CollectOptions<T extends Record<keyof T, string>> {
  /** Labels of the fields that the user fills in. Any other properties of a line come from the server's response. */
  fields: Partial<Record<keyof T & string, string>>;
  /** Message if a field is empty. */
  missingMessage: string;
  /** Message if another line already has the same number in one of the fields. */
  duplicateMessage: string;
  /** Validates each line on the server before adding it. */
  check?: {
    request: (line: T) => Request;
    /**
     * Maps the server's refusal texts to the messages we show. We also reject a line if the response is an empty list
     * or can't be converted to a line (see `toLine`).
     */
    refusalMessages: Record<string, string>;
    /**
     * Builds the complete line from the response, or returns `undefined` if that isn't possible. By default, the line
     * stays as typed, and the response must be a list.
     */
    toLine?: (response: object) => T | undefined;
  };
}

/** Why a line was not added. */
export interface LineError {
  message: string;
  /** Set if there was no usable response from the server, in which case the line may still be valid. */
  isUnchecked?: true;
}

/** Lines that the user types or scans one at a time and then submits together. Displayed by `app-collection`. */
export interface Collection<T> extends Pick<CollectOptions<Record<keyof T, string>>, 'fields' | 'missingMessage'> {
  readonly lines: Signal<readonly T[]>;
  /** Whether a line has ever been added, even if it was removed again. */
  readonly hasAddedLine: Signal<boolean>;
  /**
   * Whether the entry fields contain a line that hasn't been added or refused yet. The form can't be saved in the
   * meantime, because that line would be lost.
   */
  readonly isTyping: WritableSignal<boolean>;
  /** Number of lines that are being checked. */
  readonly pendingCount: Signal<number>;
  /** Checks a line and adds it. Resolves to `undefined` on success, or to the reason why the line wasn't added. */
  add(line: T): Promise<LineError | undefined>;
  /** Waits for the lines that are being checked, and returns whether all of them were added. */
  waitForChecks(): Promise<boolean>;
  remove(line: T): void;
}

/**
 * Returns the line to add after the server has checked it: built from the response if there's a `toLine`, otherwise as
 * typed. Returns `undefined` if the response can't be converted.
 */
function toCheckedLine<T>(response: object, typedLine: T, toLine?: (response: object) => T | undefined) {
  if (toLine) return toLine(response);
  const isListWithoutNulls = Array.isArray(response) && !response.includes(null);
  return isListWithoutNulls ? typedLine : undefined;
}

export function lineCollection<T extends Record<keyof T, string>>({
  fields,
  missingMessage,
  duplicateMessage,
  check,
}: CollectOptions<T>): Collection<T> {
  const serverActions = inject(ServerActions);
  const lines = signal<readonly T[]>([]);
  const hasAddedLine = signal(false);
  const pendingChecks = signal<readonly Promise<LineError | undefined>[]>([]);
  const fieldNames = Object.keys(fields) as (keyof T)[];

  const toLineError = (reason: string, line: T, field = fieldNames[0]): LineError => ({
    message: `${reason}\n${line[field]}`,
  });

  const findDuplicateError = (line: T) => {
    const repeatedField = fieldNames.find(name => lines().some(otherLine => otherLine[name] === line[name]));
    return repeatedField && toLineError(duplicateMessage, line, repeatedField);
  };

  const checkWithServer = async (
    line: T,
    { request, refusalMessages, toLine }: NonNullable<typeof check>,
  ): Promise<{ checkedLine: T } | { error: LineError }> => {
    const isSuccess = (response: object, text: string) => {
      const isEmptyList = Array.isArray(response) && !response.length;
      const isKnownRefusal = Object.hasOwn(refusalMessages, text);
      return !isEmptyList && !isKnownRefusal && !!toCheckedLine(response, line, toLine);
    };
    const { accepted, text, value } = await serverActions.send<object>(request(line), {
      successResponse: { isSuccess },
      // The collection shows its own messages.
      showMessages: false,
      isIdempotent: true,
      loader: false,
    });
    const hasNoResponse = text === undefined;
    if (hasNoResponse) return { error: { ...toLineError(noResponseText, line), isUnchecked: true } };
    if (!accepted) return { error: toLineError(getRefusalMessage(text, refusalMessages), line) };
    // `isSuccess` has already checked that the response can be converted.
    return { checkedLine: toCheckedLine(value!, line, toLine)! };
  };

  const checkAndAdd = async (typedLine: T): Promise<LineError | undefined> => {
    if (!check) return addUnlessDuplicate(typedLine);
    const duplicateError = findDuplicateError(typedLine);
    if (duplicateError) return duplicateError;
    const result = await checkWithServer(typedLine, check);
    if ('error' in result) return result.error;
    // The server may format the number differently from what the user typed, so check for duplicates again.
    return addUnlessDuplicate(result.checkedLine);
  };

  const addUnlessDuplicate = (line: T) => {
    const duplicateError = findDuplicateError(line);
    if (duplicateError) return duplicateError;
    lines.update(lines => [...lines, line]);
    hasAddedLine.set(true);
    return undefined;
  };

  return {
    fields,
    missingMessage,
    lines,
    hasAddedLine,
    isTyping: signal(false),
    pendingCount: computed(() => pendingChecks().length),
    add(line) {
      const previousCheck = pendingChecks().at(-1);
      // Check one line at a time, to keep the lines in order and catch duplicates.
      const newCheck = Promise.resolve(previousCheck)
        .then(() => checkAndAdd(line))
        .finally(() => pendingChecks.update(checks => checks.filter(check => check !== newCheck)));
      pendingChecks.update(checks => [...checks, newCheck]);
      return newCheck;
    },
    waitForChecks: async () => (await Promise.all(pendingChecks())).every(error => !error),
    remove: line => lines.update(lines => lines.filter(otherLine => otherLine !== line)),
  };
}
