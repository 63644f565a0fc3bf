import { inject, signal } from '@angular/core';
import { Dialogs } from '@app/services/dialogs';
import { Latest, latest } from '@app/services/latest';
import { plainText } from '@app/services/plain-text';
import { Request } from '@app/services/server/request';
import { isRecordList, Server } from '@app/services/server/server';

/** What a search has found. Until there is a search, and after a refused one, nothing is known. */
export interface LookUp<T> extends Latest<readonly T[]> {
  /** Sends what is typed now. After a change the same search brings the server's state, and the list stays meanwhile. */
  search(): void;
  clear(): void;
}

interface Refusal {
  message?: string;
}

/**
 * A list that is searched for. The server refuses a search in a record or in a first row with a `message`, which the
 * user reads.
 */
export function lookUp<T extends object>(request: () => Request): LookUp<T> {
  const dialogs = inject(Dialogs);
  const server = inject(Server);
  const sent = signal<Request | undefined>(undefined);

  const judge = (answer: unknown): T[] | undefined => {
    const [first] = [answer].flat() as (Refusal | undefined)[];
    if (first?.message) {
      sent.set(undefined);
      void dialogs.showConfirm(plainText(first.message));
      return [];
    }
    return isRecordList<T>(answer) ? answer : undefined;
  };
  const found = latest<readonly T[]>(() => {
    const search = sent();
    return search && server.ask(search, judge);
  }, []);
  return {
    ...found,
    clear: () => sent.set(undefined),
    search() {
      const wanted = request();
      if (found.known() && JSON.stringify(wanted) === JSON.stringify(sent())) found.reload();
      else sent.set(wanted);
    },
  };
}
