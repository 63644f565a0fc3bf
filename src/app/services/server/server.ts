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
  /** The reason phrase of the HTTP status. Servers may write any text here. */
  statusText: string;
  text: string;
}

type Field<T> = keyof T & string;

/** What a record must contain to count as a response: a certain field, or at least one of several fields. */
type RequiredContent<T> = { requiredField: Field<T> } | { anyOf: Field<T>[] };

/**
 * A parsed response. `isUsable: false` means that there was no usable response, which never counts as success. In that
 * case, `value` is `null` if the server sent a JSON `null`, and missing otherwise.
 */
export type Reply<T = unknown> = { isUsable: false; value?: null } | { isUsable: true; value: T; text: string };

export const noData = 'No Data';

/**
 * Parses a response with `parse`. If the response is "No Data" and `parse` returns `undefined` for it, parses an empty
 * list in its place.
 */
export const parseResponse = <T>(response: unknown, parse: (response: unknown) => T | undefined) =>
  parse(response) ?? (response === noData ? parse([]) : undefined);

/** Thrown in place of a response if the session that sent the request has ended. Never shown to the user. */
export class SessionEndedError extends Error {}

/**
 * Sends requests to the servers. Each method expects one kind of response and delivers `null` for anything else: a
 * proxy's error page, a record in place of a list, or no response. Requests are never retried or cached, because some
 * GET requests change data. If the session ends first, the stream fails with `SessionEndedError`, so that the caller's
 * next steps don't run.
 */
@Injectable({ providedIn: 'root' })
export class Server {
  private readonly http = inject(HttpClient);
  private readonly session = inject(Session);

  constructor() {
    // Otherwise the browser would log this error, although it is expected at the end of a session.
    const hideSessionEndedError = (event: Event, error: unknown) => {
      if (error instanceof SessionEndedError) event.preventDefault();
    };
    addEventListener('unhandledrejection', event => hideSessionEndedError(event, event.reason));
    // Streams without an error handler report their errors here, not as rejections.
    addEventListener('error', event => hideSessionEndedError(event, event.error));
  }

  /** Requests a list of records. `emptyListText` is the text that some servers send in place of an empty list. */
  loadList<T extends object>(request: Request, emptyListText?: string): Observable<T[] | null> {
    const parseList = (value: unknown) => {
      if (value === emptyListText) return [];
      return isRecordList<T>(value) ? value : undefined;
    };
    return this.loadParsed(request, parseList, 'a list of records');
  }

  /**
   * Requests the choices of a field. The server sends strings, or records that contain a name. That string is both the
   * label and the value of the choice. Numbers become strings, and empty entries are left out.
   */
  loadChoices(request: Request): Observable<string[] | null> {
    return this.loadParsed(request, value => readChoices(value), 'a list of names');
  }

  /** Requests a list of choices that are ids or numbers. `field` is their key, because a record also contains names. */
  loadChoicesByKey(request: Request, field: string) {
    return this.loadParsed(request, value => readChoices(value, byKey(field)), `a list of records with "${field}"`);
  }

  /**
   * Requests one record. If it lacks the required content, it counts as no response. Without `requiredContent`, the
   * record may be empty.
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

  /** Requests a record that may not exist yet. Delivers an empty record if the server sends a text in its place. */
  loadRecordOrEmpty<T extends object>(request: Request): Observable<Partial<T> | null> {
    return this.loadRecordOrText<T>(request).pipe(map(response => (typeof response === 'string' ? {} : response)));
  }

  /**
   * Requests a record that may not exist yet. Delivers the record, an empty record if the response is empty, or the
   * server's message if the response is a refusal or isn't a record. Without a usable response, delivers `null`.
   * `unwrapRecord` returns a record that is nested in the response.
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

  /** Requests a record that contains a list. If the record is empty or lacks the list, delivers an empty list in it. */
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

  /** Requests a text. Parses the response if it is a JSON string, and delivers any other JSON unparsed. */
  loadText(request: Request): Observable<string | null> {
    return this.sendAndLogHtmlPage(request).pipe(
      map(({ status, text }) => (isUsableResponse(status, text) ? parseText(text) : null)),
    );
  }

  /** Requests a text. Delivers `null` if the response is a record or a list, because servers report errors that way. */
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
   * Requests a value that `parse` converts. `parse` returns `undefined` for a response of the wrong kind. `expected`
   * describes the right kind for the log, such as "a list of records".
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

  /** Requests any value, for callers that distinguish success and refusal themselves. */
  send<T>(request: Request): Observable<Reply<T>> {
    return this.sendAndLogHtmlPage(request).pipe(map(readReply<T>));
  }

  /** Sends a request, and logs a warning if the response is a web page in place of data. */
  private sendAndLogHtmlPage(request: Request) {
    return this.sendRaw(request).pipe(
      tap(({ status, text }) => {
        if (isSuccessStatus(status) && isHtmlPage(text)) logWarning(request, 'an HTML page');
      }),
    );
  }

  /** Downloads a file: emits progress events, then the content. If the download fails, so does the stream. */
  download(url: string): Observable<HttpEvent<Blob>> {
    const options = { headers: buildCredentialHeader(url), reportProgress: true, responseType: 'blob' as const };
    return this.failAfterSessionEnd(
      this.http.request(new HttpRequest('GET', url, options)) as Observable<HttpEvent<Blob>>,
    );
  }

  /** Sends a request and delivers the raw response. HTTP and network errors are delivered as values, not thrown. */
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
   * Fails with `SessionEndedError` once the session has ended. A request that is in flight is not cancelled then,
   * because the log-out itself sends a request, which stops the notifications to this phone.
   */
  private failAfterSessionEnd<T>(response: Observable<T>): Observable<T> {
    const { session } = this;
    const { sessionNumber } = session;
    const hasEnded = () => session.sessionNumber !== sessionNumber;
    // If the session has ended, `share` keeps the request alive without subscribers. Otherwise it cancels the request.
    const sharedResponse = response.pipe(share({ resetOnRefCountZero: () => (hasEnded() ? NEVER : of(undefined)) }));
    return defer(() => (hasEnded() ? EMPTY : sharedResponse.pipe(takeUntil(session.ended)))).pipe(
      throwIfEmpty(() => new SessionEndedError()),
    );
  }
}

export const isRecordList = <T extends object>(value: unknown): value is T[] =>
  Array.isArray(value) && value.every(isDataRecord);

/**
 * Parses a record that contains a list. Servers write an empty list as `null`, leave it out, or send an empty list in
 * place of the whole record.
 */
export function parseRecordWithList<T extends object>(response: unknown, field: Field<T>): T | undefined {
  if (Array.isArray(response) && !response.length) return { [field]: response } as T;
  if (!isRecord(response)) return undefined;
  const list = (response as T)[field] ?? (isRefusal(response) ? undefined : []);
  return isRecordList(list) ? ({ ...response, [field]: list } as T) : undefined;
}

/**
 * Whether a response is an HTML page, which proxies and maintenance servers send in place of data. Ignores HTML that is
 * quoted in an XML document.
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

/** Parses JSON. Missing values that were once saved as the strings "null" and "undefined" become empty strings. */
export function readJson<T = unknown>(text?: string) {
  const value = parseJson<T>(text);
  return /"(null|undefined)"/.test(text ?? '') ? (clearNullStrings(value) as T | undefined) : value;
}

/** Replaces the strings in place: a reviver for `JSON.parse` would be several times slower for long lists. */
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

/** Returns the object or list that a JSON string contains, or `undefined` for other values. */
function findNestedObject(parsed: unknown) {
  const nestedValue = typeof parsed === 'string' ? readJson(parsed) : undefined;
  return isObject(nestedValue) ? nestedValue : undefined;
}

/** Whether a response is used as text: it isn't JSON, or is a long number, such as an ICCID, that would be rounded. */
const isPlainText = (parsed: unknown) =>
  parsed === undefined || (typeof parsed === 'number' && Math.abs(parsed) > Number.MAX_SAFE_INTEGER);

/** Returns the response if it is a record with data, or `undefined` for anything else. */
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
 * Serializes a request body. Long bodies are sent as a blob, because the page would freeze while a string is copied.
 */
function serializeBody(body?: Body) {
  if (typeof body !== 'object' || body instanceof FormData) return body;
  const text = JSON.stringify(body);
  return text.length > 100_000 ? new Blob([text]) : text;
}

/**
 * Returns the headers of a request. DELETE requests carry no credential. The browser sets the content type of form data
 * itself.
 */
function buildHeaders(method: Request['method'], url: string, body?: Body) {
  const headers = method === 'DELETE' ? new HttpHeaders({ responseType: 'JSON' }) : buildCredentialHeader(url);
  return body === undefined || body instanceof FormData ? headers : headers.set('Content-Type', jsonContentType);
}

/** Returns the header that identifies this deployment to its own servers. Other servers must not receive it. */
function buildCredentialHeader(url: string) {
  const { web, fmsUrl, Admin } = environment.serverUrl;
  const headers = new HttpHeaders();
  if (![web, fmsUrl, Admin].some(server => isUrlOfServer(url, server))) return headers;
  const { demo, localDemo } = environment.host;
  const isDemo = [demo, localDemo].includes(toUrl(url).hostname);
  return headers.set('Authorization', `Basic ${environment.credential[isDemo ? 'demo' : 'live']}`);
}

/** Compares parsed URLs, because a host name or path that only starts with the server's belongs to another server. */
function isUrlOfServer(url: string, server: string) {
  if (!server) return false;
  const serverUrl = toUrl(server);
  const requestUrl = toUrl(url);
  const serverPath = serverUrl.pathname.replace(/\/$/, '');
  return requestUrl.origin === serverUrl.origin && `${requestUrl.pathname}/`.startsWith(`${serverPath}/`);
}

const toUrl = (urlOrPath: string) => new URL(urlOrPath, location.href);

/**
 * Logs the path and the status only: queries may contain passwords and codes, and responses personal data.
 */
function logFailure(method: string, url: string, { status }: HttpErrorResponse) {
  console.error(`${method} ${getLoggedPath(url)} ${status}`);
}

/**
 * Returns the path of a request. Leaves out segments with four digits in a row or encoded characters, because they may
 * be phone numbers or JSON text. Returns "outside" for external servers, because their paths may contain keys.
 */
function getLoggedPath(url: string) {
  const isOwnServer = Object.values(environment.serverUrl).some(server => isUrlOfServer(url, server));
  return isOwnServer ? toUrl(url).pathname.replace(/[^/]*(\d{4}|%)[^/]*/g, '…') : 'outside';
}

/**
 * Logs that the app can't use a response although the request succeeded, to help developers who connect a server. Logs
 * nothing for an empty list or "No Data", because they only mean that there is no data. `expected` describes the right
 * response, such as "a list of records". `isExpected` finds the entry of a list that doesn't fit, which the warning then
 * describes.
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
