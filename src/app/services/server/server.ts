import { HttpClient, HttpErrorResponse, HttpEvent, HttpHeaders, HttpRequest } from '@angular/common/http';
import { inject, Injectable } from '@angular/core';
import { catchError, defer, EMPTY, map, NEVER, Observable, of, share, takeUntil, tap, throwIfEmpty } from 'rxjs';
import { environment } from '@env/environment';
import { parseJson } from '../json';
import { withoutEmptyValues } from '../missing-values';
import { Session } from '../session/session';
import { readChoices, byKey } from './choices';
import { describeResponse } from './describe-response';
import { isDataRecord, isObject, isRecord, isRefusal, findMessage } from './response-meaning';
import { Body, Request } from './request';

/** The raw outcome of a request: its status and the unparsed response body. */
export interface RawResponse {
  status: number;
  /** The HTTP reason phrase, such as "OK". Servers can put any text here. */
  statusText: string;
  text: string;
}

type Field<T> = keyof T & string;

/**
 * The fields that a record needs to count as a usable response: either one specific field, or at least one of several.
 */
type RequiredContent<T> = { requiredField: Field<T> } | { anyOf: Field<T>[] };

/**
 * A parsed response. `isUsable: false` means that we got nothing usable, such as an error status or an HTML page, so
 * don't treat it as a success. A JSON `null` isn't usable either, but sets `value` to `null`, because some requests
 * return that when they succeed.
 */
export type Reply<T = unknown> = { isUsable: false; value?: null } | { isUsable: true; value: T; text: string };

export const noData = 'No Data';

/** Parses a response with `parse`. Treats "No Data" as an empty list, unless `parse` can handle that text itself. */
export const parseResponse = <T>(response: unknown, parse: (response: unknown) => T | undefined) =>
  parse(response) ?? (response === noData ? parse([]) : undefined);

/** Thrown instead of delivering a response if the session that sent the request has ended. Never shown to the user. */
export class SessionEndedError extends Error {}

/**
 * Sends requests to the servers. The `load…` methods emit `null` if a request fails or a proxy sends an error page.
 * Most also do so if they get the wrong kind of response, such as a record instead of a list.
 *
 * Requests are never retried or cached, because some GET requests change data. If the session ends before the response
 * arrives, the observable fails with `SessionEndedError`, so that the caller doesn't carry on.
 */
@Injectable({ providedIn: 'root' })
export class Server {
  private readonly http = inject(HttpClient);
  private readonly session = inject(Session);

  constructor() {
    // Stop the browser from logging this error, which is expected when a session ends.
    const hideSessionEndedError = (event: Event, error: unknown) => {
      if (error instanceof SessionEndedError) event.preventDefault();
    };
    addEventListener('unhandledrejection', event => hideSessionEndedError(event, event.reason));
    // If an observable has no error handler, RxJS throws the error, so it arrives here and not as a rejection.
    addEventListener('error', event => hideSessionEndedError(event, event.error));
  }

  /** Loads a list of records. Some servers send a string instead of an empty list: pass it as `emptyListText`. */
  loadList<T extends object>(request: Request, emptyListText?: string): Observable<T[] | null> {
    const parseList = (value: unknown) => {
      if (value === emptyListText) return [];
      return isRecordList<T>(value) ? value : undefined;
    };
    return this.loadParsed(request, parseList, 'a list of records');
  }

  /**
   * Loads the choices for a field. The server sends either strings or records that contain a name. We use the string or
   * name as both the label and the value. Numbers are converted to strings, and duplicates and empty entries are
   * dropped.
   */
  loadChoices(request: Request): Observable<string[] | null> {
    return this.loadParsed(request, value => readChoices(value), 'a list of names');
  }

  /**
   * Like `loadChoices`, but takes each choice from a specific `field` of the records. Use this for IDs and numbers,
   * because `loadChoices` prefers names.
   */
  loadChoicesByKey(request: Request, field: string) {
    return this.loadParsed(request, value => readChoices(value, byKey(field)), `a list of records with "${field}"`);
  }

  /**
   * Loads a single record. Emits `null` if the record lacks the required content. Without `requiredContent`, an empty
   * response counts as an empty record.
   */
  loadRecord<T extends object>(request: Request, requiredContent?: RequiredContent<T>): Observable<T | null> {
    if (!requiredContent) {
      return this.loadParsed(request, readRecordOrEmpty<T>, 'a record');
    }
    const fields = 'requiredField' in requiredContent ? [requiredContent.requiredField] : requiredContent.anyOf;
    const parseRecord = (value: unknown) => {
      if (!isRecord(value)) return undefined;
      const record = value as T;
      const hasRequiredContent = fields.some(field => record[field] !== undefined);
      return hasRequiredContent ? record : undefined;
    };
    return this.loadParsed(request, parseRecord, `a record with "${fields.join('" or "')}"`);
  }

  /**
   * Loads a record that may not exist yet. Emits an empty record if the response is empty, a refusal or not a record.
   */
  loadRecordOrEmpty<T extends object>(request: Request): Observable<Partial<T> | null> {
    return this.loadRecordOrText<T>(request).pipe(map(response => (typeof response === 'string' ? {} : response)));
  }

  /**
   * Loads a record that may not exist yet. Emits one of these:
   *
   * - the record
   * - an empty record, if the response is empty or a JSON `null`
   * - the server's message (possibly an empty string), if the response is a refusal or doesn't contain the record
   * - `null`, if there's no usable response
   *
   * If the record is nested inside the response, pass `unwrapRecord` to extract it.
   */
  loadRecordOrText<T extends object, ResponseBody extends object = T>(
    request: Request,
    unwrapRecord = (response: ResponseBody): Partial<T> | undefined => response as unknown as T,
  ): Observable<Partial<T> | string | null> {
    return this.send<ResponseBody>(request).pipe(
      map(reply => {
        if (isEmptyResponse(reply.value)) return {};
        if (!reply.isUsable) return null;
        const { value, text } = reply;
        const record = readRecord<ResponseBody>(value);
        return (record && unwrapRecord(record)) || text;
      }),
    );
  }

  /** Loads a record that contains a list. If the record is empty or the list is missing, fills in an empty list. */
  loadRecordWithList<T extends object>(request: Request, list: Field<T>): Observable<T | null> {
    return this.loadRecordOrEmpty<T>(request).pipe(
      map(record => {
        const recordWithList = parseRecordWithList<T>(record, list);
        if (record && !recordWithList) {
          const received = describeResponse(record[list] ?? null, isDataRecord);
          logWarning(request, `${received} in "${list}"`, `a list of records in "${list}"`);
        }
        return recordWithList ?? null;
      }),
    );
  }

  /** Loads text. If the response is a JSON string, emits its content. Any other JSON is left unparsed. */
  loadText(request: Request): Observable<string | null> {
    return this.sendAndLogHtmlPage(request).pipe(
      map(({ status, text }) => (isUsableResponse(status, text) ? parseText(text) : null)),
    );
  }

  /**
   * Like `loadText`, but also emits `null` if the response is a JSON object, array or `null`, because servers may
   * report errors that way.
   */
  loadPlainText(request: Request): Observable<string | null> {
    return this.loadText(request).pipe(
      map(text => {
        const parsed = parseJson<unknown>(text);
        if (typeof parsed !== 'object') return text;
        logUnexpectedResponse(request, parsed, 'a text');
        return null;
      }),
    );
  }

  /**
   * Loads a response and converts it with `parse`, which must return `undefined` if the response is of the wrong kind.
   * `expected` describes the right kind in the log, e.g. "a list of records".
   */
  loadParsed<T>(request: Request, parse: (value: unknown) => T | undefined, expected?: string): Observable<T | null> {
    return this.send(request).pipe(
      map(({ value }) => {
        const hasResponse = value !== undefined;
        if (!hasResponse) return null;
        const parsed = parseResponse(value, parse) ?? null;
        const isExpectedEntry = (entry: unknown) => parse([entry]) !== undefined;
        if (parsed === null) logUnexpectedResponse(request, value, expected, isExpectedEntry);
        return parsed;
      }),
    );
  }

  /** Sends a request and emits the parsed response. It's up to the caller to tell a success from a refusal. */
  send<T>(request: Request): Observable<Reply<T>> {
    return this.sendAndLogHtmlPage(request).pipe(map(readReply<T>));
  }

  /** Sends a request. Logs a warning if it succeeds but returns an HTML page instead of data. */
  private sendAndLogHtmlPage(request: Request) {
    return this.sendRaw(request).pipe(
      tap(({ status, text }) => {
        if (isSuccessStatus(status) && isHtmlPage(text)) logWarning(request, 'an HTML page');
      }),
    );
  }

  /**
   * Downloads a file. Emits progress events and then the content, or fails if the download does. If the session ends
   * during the download, the observable just completes.
   */
  download(url: string): Observable<HttpEvent<Blob>> {
    const options = { headers: buildCredentialHeader(url), reportProgress: true, responseType: 'blob' as const };
    return this.failAfterSessionEnd(
      this.http.request(new HttpRequest('GET', url, options)) as Observable<HttpEvent<Blob>>,
    );
  }

  /** Sends a request and emits the raw response. HTTP and network errors are emitted as values too, not thrown. */
  sendRaw({ method, url, body }: Request): Observable<RawResponse> {
    const options = {
      body: serializeBody(body),
      headers: buildHeaders(method, url, body),
      observe: 'response' as const,
    };
    const response = this.http.request(method, url, { ...options, responseType: 'text' }).pipe(
      map(({ status, statusText, body: text }) => ({ status, statusText, text: text ?? '' })),
      catchError((failure: HttpErrorResponse) => {
        logFailure(method, url, failure);
        const { status, statusText, error } = failure;
        return of({ status, statusText, text: typeof error === 'string' ? error : '' });
      }),
    );
    return this.failAfterSessionEnd(response);
  }

  /**
   * Makes a response fail with `SessionEndedError` if the session ends before anything has been emitted. This doesn't
   * cancel requests that are still in flight, because logging out sends one itself, to turn off notifications.
   */
  private failAfterSessionEnd<T>(response: Observable<T>): Observable<T> {
    const { session } = this;
    const { sessionNumber } = session;
    const hasEnded = () => session.sessionNumber !== sessionNumber;
    // Cancel the request when it has no subscribers left, but let it finish if the session has ended.
    const sharedResponse = response.pipe(share({ resetOnRefCountZero: () => (hasEnded() ? NEVER : of(undefined)) }));
    return defer(() => (hasEnded() ? EMPTY : sharedResponse.pipe(takeUntil(session.ended)))).pipe(
      throwIfEmpty(() => new SessionEndedError()),
    );
  }
}

export const isRecordList = <T extends object>(value: unknown): value is T[] =>
  Array.isArray(value) && value.every(isDataRecord);

/**
 * Parses a record that contains a list. If the list is empty, servers may send `null`, leave it out, or send an empty
 * list instead of the whole record.
 */
export function parseRecordWithList<T extends object>(response: unknown, field: Field<T>): T | undefined {
  if (Array.isArray(response) && !response.length) return { [field]: response } as T;
  if (!isRecord(response)) return undefined;
  const list = (response as T)[field] ?? (isRefusal(response) ? undefined : []);
  return isRecordList(list) ? ({ ...response, [field]: list } as T) : undefined;
}

/**
 * Whether a response is an HTML page, which proxies and maintenance servers send instead of data. HTML that's quoted
 * inside an XML document doesn't count.
 */
const isHtmlPage = (text: string) =>
  /^\s*</.test(text) && /<(!doctype|html|head|body)\b/i.test(text.split('<![CDATA[', 1)[0]);
const isSuccessStatus = (status: number) => status >= 200 && status < 300;
const isUsableResponse = (status: number, text: string) => isSuccessStatus(status) && !isHtmlPage(text);

/** Some servers send text as a JSON string, others as plain text with a trailing newline. This handles both. */
function parseText(text: string) {
  const parsed = parseJson<unknown>(text);
  return typeof parsed === 'string' ? parsed : text.trim();
}

/**
 * Parses JSON. Some missing values were saved as the strings "null" and "undefined", so we replace those with empty
 * strings.
 */
export function readJson<T = unknown>(text?: string) {
  const value = parseJson<T>(text);
  return /"(null|undefined)"/.test(text ?? '') ? (clearNullStrings(value) as T | undefined) : value;
}

/** Modifies objects in place. Using a reviver with `JSON.parse` would be several times slower for long lists. */
function clearNullStrings(value: unknown) {
  if (value === 'null' || value === 'undefined') return '';
  if (isObject(value)) {
    const fields = value as Record<string, unknown>;
    for (const key of Object.keys(fields)) fields[key] = clearNullStrings(fields[key]);
  }
  return value;
}

/** Parses a response that is JSON, plain text, or JSON inside a JSON string. */
export function readReply<T>({ status, text }: Pick<RawResponse, 'status' | 'text'>): Reply<T> {
  if (!isUsableResponse(status, text)) return { isUsable: false };
  const parsed = readJson(text);
  if (parsed === null) return { isUsable: false, value: null };
  const value = findNestedObject(parsed) ?? (isPlainText(parsed) ? text.trim() : parsed);
  return { isUsable: true, value: value as T, text: findMessage(value) };
}

/** Returns the object or list inside a string that itself contains JSON, or `undefined` for other values. */
function findNestedObject(parsed: unknown) {
  const nestedValue = typeof parsed === 'string' ? readJson(parsed) : undefined;
  return isObject(nestedValue) ? nestedValue : undefined;
}

/**
 * Whether to treat a response as plain text, either because it isn't JSON, or because it's a long number, such as an
 * ICCID, that would lose digits if we parsed it.
 */
const isPlainText = (parsed: unknown) =>
  parsed === undefined || (typeof parsed === 'number' && Math.abs(parsed) > Number.MAX_SAFE_INTEGER);

/**
 * Returns the response if it's a record and not a refusal, or `undefined` otherwise. When checking for a refusal, we
 * ignore empty fields.
 */
const readRecord = <T extends object>(response: unknown) =>
  isRecord(response) && !isRefusal(withoutEmptyValues(response)) ? (response as T) : undefined;

/** Like `readRecord`, but returns an empty record for an empty response. */
export const readRecordOrEmpty = <T extends object>(response: unknown) =>
  isEmptyResponse(response) ? ({} as T) : readRecord<T>(response);

/** Whether a response means that there is no data. */
export const isEmptyResponse = (value: unknown) =>
  value === null || value === '' || value === noData || (isObject(value) && !Object.keys(value).length);

const jsonContentType = 'application/json;charset=utf-8';

/**
 * Serializes a request body. Large objects are sent as a blob, because the page would freeze while a long string is
 * copied.
 */
function serializeBody(body?: Body) {
  if (typeof body !== 'object' || body instanceof FormData) return body;
  const text = JSON.stringify(body);
  return text.length > 100_000 ? new Blob([text]) : text;
}

/**
 * Builds the headers of a request. DELETE requests are sent without credentials. For form data, the browser sets the
 * content type itself.
 */
function buildHeaders(method: Request['method'], url: string, body?: Body) {
  const headers = method === 'DELETE' ? new HttpHeaders({ responseType: 'JSON' }) : buildCredentialHeader(url);
  return body === undefined || body instanceof FormData ? headers : headers.set('Content-Type', jsonContentType);
}

/**
 * Returns the `Authorization` header for requests to the servers that expect it, and no headers for any other URL.
 * Other servers must never receive these credentials.
 */
function buildCredentialHeader(url: string) {
  const { web, fmsUrl, Admin } = environment.serverUrl;
  const headers = new HttpHeaders();
  if (![web, fmsUrl, Admin].some(server => isUrlOfServer(url, server))) return headers;
  const { demo, localDemo } = environment.host;
  const isDemo = [demo, localDemo].includes(toUrl(url).hostname);
  return headers.set('Authorization', `Basic ${environment.credential[isDemo ? 'demo' : 'live']}`);
}

/**
 * Whether a URL is on the given server. Compares parsed URLs, because a string comparison would also accept hosts and
 * paths that only start the same way.
 */
function isUrlOfServer(url: string, server: string) {
  if (!server) return false;
  const serverUrl = toUrl(server);
  const requestUrl = toUrl(url);
  const serverPath = serverUrl.pathname.replace(/\/$/, '');
  return requestUrl.origin === serverUrl.origin && `${requestUrl.pathname}/`.startsWith(`${serverPath}/`);
}

const toUrl = (urlOrPath: string) => new URL(urlOrPath, location.href);

/**
 * Only logs the method, path and status, because queries may contain passwords and codes, and responses may contain
 * personal data.
 */
function logFailure(method: string, url: string, { status }: HttpErrorResponse) {
  console.error(`${method} ${getLoggedPath(url)} ${status}`);
}

/**
 * Returns a request's path for the log. Path segments with four digits in a row or encoded characters are replaced with
 * "…", because they may be phone numbers or JSON. For external servers, returns just "outside", because their paths may
 * contain keys.
 */
function getLoggedPath(url: string) {
  const isOwnServer = Object.values(environment.serverUrl).some(server => isUrlOfServer(url, server));
  return isOwnServer ? toUrl(url).pathname.replace(/[^/]*(\d{4}|%)[^/]*/g, '…') : 'outside';
}

/**
 * Logs a warning if a request succeeded but the app can't use the response. This helps developers who are connecting a
 * server. Empty lists and "No Data" aren't logged, because they only mean that there's no data.
 *
 * `expected` describes a valid response, e.g. "a list of records". `isExpected` checks a single list entry, so that the
 * warning can describe the first one that doesn't fit.
 */
export function logUnexpectedResponse(
  request: Request,
  response: unknown,
  expected?: string,
  isExpected?: (entry: unknown) => boolean,
) {
  const hasNoData = response === noData || (Array.isArray(response) && !response.length);
  if (!hasNoData) logWarning(request, describeResponse(response, isExpected), expected);
}

function logWarning({ method, url }: Request, received: string, expected?: string) {
  const expectation = expected ? ` Expected ${expected}.` : '';
  console.warn(`Unexpected response to ${method} ${getLoggedPath(url)}: ${received}.${expectation}`);
}
