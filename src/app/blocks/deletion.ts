import { inject, Injectable } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { Request } from '@app/services/server/request';
import { looksLikeError } from '@app/services/server/response-meaning';
import { Server } from '@app/services/server/server';
import { ServerActions, SubmitOptions, removalOptions } from './server-actions';

/** Describes how to delete one type of record. Used by both lists and forms. */
export interface Deletion<T extends object> extends Pick<SubmitOptions<unknown>, 'showRefusalAs' | 'loader'> {
  request: (record: T) => Request;
  successMessage: string;
  /** The exact text that the server sends after a successful deletion. If you don't know it, use `verifyInList`. */
  successResponse?: string;
  /**
   * Messages to show instead of the server's refusal texts: a map from refusal texts to messages, or a single message
   * for all of them. With `verifyInList`, only a map works.
   */
  refusalMessages?: Record<string, string> | string;
  /**
   * If a usable response is neither `successResponse` nor a known refusal, we load this list and look for the record.
   * `idField` identifies the record in the list.
   */
  verifyInList?: { listRequest: (record: T) => Request; idField: keyof T & string };
  afterDeletion?: (record: T) => unknown;
}

@Injectable({ providedIn: 'root' })
export class Deletions {
  private readonly serverActions = inject(ServerActions);
  private readonly server = inject(Server);

  /** Deletes a record and returns whether it's definitely gone. If not, the lists on the page are reloaded. */
  async delete<T extends object>(record: T, deletion: Deletion<T>) {
    const { request, successMessage, successResponse, refusalMessages, verifyInList, afterDeletion, ...submitOptions } =
      deletion;
    const knownRefusals = typeof refusalMessages === 'object' ? refusalMessages : {};
    const judgeResponse = async (_: unknown, text: string) => {
      if (text === successResponse) return true;
      if (!verifyInList || Object.hasOwn(knownRefusals, text)) return false;
      const listState = await this.findInList(record, verifyInList, text);
      return listState === 'unclear' ? 'unclear' : listState === 'notListed';
    };
    const isDeleted = await this.serverActions.submit(request(record), {
      successResponse: { isSuccess: judgeResponse, message: successMessage, allowsNullResponse: !!verifyInList },
      refusalMessages: verifyInList ? reason => knownRefusals[reason] ?? `Not deleted: ${reason}` : refusalMessages,
      showMessageAs: 'toast',
      ...removalOptions,
      reloadIfRefused: true,
      ...submitOptions,
    });
    if (isDeleted) void afterDeletion?.(record);
    return isDeleted;
  }

  /** Loads a list to find out whether it still contains the record. */
  private async findInList<T extends object>(
    record: T,
    { listRequest, idField }: NonNullable<Deletion<T>['verifyInList']>,
    deletionResponse: string,
  ): Promise<'listed' | 'notListed' | 'unclear'> {
    const getId = (listedRecord: unknown) => String((listedRecord as T | null)?.[idField] ?? '');
    const parseList = (response: unknown) => {
      // Return `undefined` for the text "No Data" too. `loadParsed` then calls this function again with an empty list.
      if (!(response instanceof Object)) return undefined;
      // Some servers split the records into several lists, for example one per zone.
      const listedIds = Object.values(response).flat().map(getId);
      const hasNoIds = listedIds.length > 0 && !listedIds.some(Boolean);
      // After an error, an empty list doesn't prove that the record was deleted: users without permission may get one
      // too.
      const isUnreliableEmptyList = !listedIds.length && looksLikeError(deletionResponse);
      if (hasNoIds || isUnreliableEmptyList) return undefined;
      return listedIds.includes(getId(record)) ? 'listed' : 'notListed';
    };
    const expected = `a list of records with "${idField}"`;
    const listState = await firstValueFrom(this.server.loadParsed(listRequest(record), parseList, expected));
    return listState ?? 'unclear';
  }
}
