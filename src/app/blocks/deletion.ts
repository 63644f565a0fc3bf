import { inject, Injectable } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { Request } from '@app/services/server/request';
import { looksLikeError } from '@app/services/server/response-meaning';
import { Server } from '@app/services/server/server';
import { ServerActions, SubmitOptions, removalDefaults } from './server-actions';

/** How records of one kind are deleted, be it from their list or from their form. */
export interface Deletion<T extends object> extends Pick<SubmitOptions<unknown>, 'showRefusalAs' | 'loader'> {
  request: (record: T) => Request;
  /** What the user reads when the record is gone. */
  successMessage: string;
  /** The server's word for yes. */
  accepted?: string;
  /** Texts shown in place of the server's own refusals. */
  refused?: Record<string, string> | string;
  /**
   * For servers that answer in words of their own: a list that has the record for as long as it is there, and the
   * field that names it.
   */
  verifyInList?: { in: (record: T) => Request; by: keyof T & string };
  /** What else follows when the record is gone. */
  afterDeletion?: (record: T) => unknown;
}

/** Deletes records, and finds out whether they are gone. */
@Injectable({ providedIn: 'root' })
export class Deletions {
  private readonly serverActions = inject(ServerActions);
  private readonly server = inject(Server);

  /** Tells whether the record is gone. After a refusal, and without an answer, the lists in sight load again. */
  async delete<T extends object>(record: T, deletion: Deletion<T>) {
    const { request, successMessage, accepted, refused, verifyInList, afterDeletion, ...shown } = deletion;
    const named = typeof refused === 'object' ? refused : {};
    const isGone = async (text: string) => {
      if (text === accepted) return true;
      if (!verifyInList || Object.hasOwn(named, text)) return false;
      const isListed = await this.isListed(record, verifyInList, text);
      return isListed === null ? undefined : !isListed;
    };
    const isDeleted = await this.serverActions.submit(request(record), {
      accepted: { isSuccess: (_, text) => isGone(text), message: successMessage, acceptsNull: !!verifyInList },
      refused: verifyInList ? reason => named[reason] ?? `Not deleted: ${reason}` : refused,
      showAs: 'toast',
      ...removalDefaults,
      reloadIfRefused: true,
      ...shown,
    });
    if (isDeleted) void afterDeletion?.(record);
    return isDeleted;
  }

  /** Nothing when the server does not tell. Some lists come in parts, say by the zones that they are about. */
  private isListed<T extends object>(record: T, listed: NonNullable<Deletion<T>['verifyInList']>, answered: string) {
    const nameOf = (one: unknown) => String((one as T | null)?.[listed.by] ?? '');
    return firstValueFrom(
      this.server.parsed(listed.in(record), answer => {
        if (!(answer instanceof Object)) return undefined;
        const names = Object.values(answer).flat().map(nameOf);
        // Records without that field are no list of these, and whoever may not delete may get an empty one.
        if (names.length ? !names.some(Boolean) : looksLikeError(answered)) return undefined;
        return names.includes(nameOf(record));
      }),
    );
  }
}
