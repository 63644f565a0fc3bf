import { inject, Injectable } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { Request } from '@app/services/server/request';
import { looksLikeError } from '@app/services/server/response-meaning';
import { Server } from '@app/services/server/server';
import { ServerActions, SubmitOptions, removalDefaults } from './server-actions';

/** How records of one kind are deleted, from their list as well as from their form. */
export interface Deletion<T extends object> extends Pick<SubmitOptions<unknown>, 'showRefusalAs' | 'loader'> {
  request: (record: T) => Request;
  /** Message after a successful deletion. */
  successMessage: string;
  /** The server's success text. */
  successResponse?: string;
  /** Messages that replace the server's refusal texts. */
  refusalMessages?: Record<string, string> | string;
  /**
   * For servers whose success text is unknown: a request for a list that contains the record until it is deleted, and the
   * field that identifies the record in it.
   */
  verifyInList?: { listRequest: (record: T) => Request; idField: keyof T & string };
  afterDeletion?: (record: T) => unknown;
}

/** Deletes records and finds out whether that succeeded. */
@Injectable({ providedIn: 'root' })
export class Deletions {
  private readonly serverActions = inject(ServerActions);
  private readonly server = inject(Server);

  /** Deletes a record and returns whether that succeeded. Otherwise the lists on the page are reloaded. */
  async delete<T extends object>(record: T, deletion: Deletion<T>) {
    const { request, successMessage, successResponse, refusalMessages, verifyInList, afterDeletion, ...submitOptions } =
      deletion;
    const messagesByText = typeof refusalMessages === 'object' ? refusalMessages : {};
    const isSuccess = async (_: unknown, text: string) => {
      if (text === successResponse) return true;
      if (!verifyInList || Object.hasOwn(messagesByText, text)) return false;
      const stillListed = await this.checkList(record, verifyInList, text);
      return stillListed === 'unknown' ? undefined : stillListed === 'no';
    };
    const isDeleted = await this.serverActions.submit(request(record), {
      successResponse: { isSuccess, message: successMessage, allowsNullResponse: !!verifyInList },
      refusalMessages: verifyInList ? reason => messagesByText[reason] ?? `Not deleted: ${reason}` : refusalMessages,
      showMessageAs: 'toast',
      ...removalDefaults,
      reloadIfRefused: true,
      ...submitOptions,
    });
    if (isDeleted) void afterDeletion?.(record);
    return isDeleted;
  }

  /** Whether the list still contains the record. 'unknown' if the server's responses don't show that. */
  private async checkList<T extends object>(
    record: T,
    verifyInList: NonNullable<Deletion<T>['verifyInList']>,
    deletionResponse: string,
  ): Promise<'yes' | 'no' | 'unknown'> {
    const idOf = (entry: unknown) => String((entry as T | null)?.[verifyInList.idField] ?? '');
    const isListed = await firstValueFrom(
      this.server.loadParsed(verifyInList.listRequest(record), response => {
        if (!(response instanceof Object)) return undefined;
        // Some servers return an object of several lists, for example one per zone.
        const ids = Object.values(response).flat().map(idOf);
        const isOtherList = ids.length > 0 && !ids.some(Boolean);
        // Users without permission may get an empty list, which doesn't prove that the record was deleted.
        const isUnreliableEmptyList = !ids.length && looksLikeError(deletionResponse);
        if (isOtherList || isUnreliableEmptyList) return undefined;
        return ids.includes(idOf(record));
      }),
    );
    if (isListed === null) return 'unknown';
    return isListed ? 'yes' : 'no';
  }
}
