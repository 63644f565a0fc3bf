import { HttpClient, HttpErrorResponse, HttpEvent, HttpHeaders, HttpRequest } from '@angular/common/http';
import { inject, Injectable } from '@angular/core';
import { catchError, defer, EMPTY, map, NEVER, Observable, of, share, takeUntil, throwIfEmpty } from 'rxjs';
import { environment } from '@env/environment';
import { parseJson } from '../json';
import { hasValue } from '../missing-values';
import { Session } from '../session/session';
import { readChoices, byKey } from './choices';
import { isObject, isRecord, isRefusal, findMessage } from './response-meaning';
import { Body, Request } from './request';

/** What came back: the status, and the reply as it was written. */
export interface Exchange {
  status: number;
  /** The connection's word for the status; servers write what they like there. */
  statusText: string;
  text: string;
}

type Field<T> = keyof T & string;

/** What a server said. Nothing at all is a kind of its own, never a yes; some servers write it as `null`. */
export type Reply<T = unknown> = { answered: false; value?: null } | { answered: true; value: T; text: string };

export const noData = 'No Data';

/** What `read` makes of an answer. Whoever reads lists takes "No Data" for an empty one. */
export const parseResponse = <T>(answer: unknown, read: (answer: unknown) => T | undefined) =>
  read(answer) ?? (answer === noData ? read([]) : undefined);

/** What comes in place of an answer when the session that asked has ended. Nobody has to hear of it. */
export class SessionEndedError extends Error {}

/**
 * Asks the servers. Every question says what kind of answer it expects, and any other kind (a proxy's page, a record
 * where a list belongs, silence) is no answer: null. Nothing is repeated or cached, since some GET requests change data.
 * What a session began ends with it: then `SessionOver` comes in place of the answer, so that no step follows.
 */
@Injectable({ providedIn: 'root' })
export class Server {
  private readonly http = inject(HttpClient);
  private readonly session = inject(Session);

  constructor() {
    addEventListener(
      'unhandledrejection',
      event => event.reason instanceof SessionEndedError && event.preventDefault(),
    );
    // Where an answer is followed as a stream.
    addEventListener('error', event => event.error instanceof SessionEndedError && event.preventDefault());
  }

  /** A list of records. Some requests have a word of their own for an empty one. */
  list<T extends object>(request: Request, none?: string): Observable<T[] | null> {
    return this.parsed(request, value => {
      if (value === none) return [];
      return isRecordList<T>(value) ? value : undefined;
    });
  }

  /**
   * A list of words, or of records of which one text is shown and sent. Servers write some words as numbers, and leave
   * gaps for records that lack theirs.
   */
  choices(request: Request): Observable<string[] | null> {
    return this.parsed(request, value => readChoices(value));
  }

  /** The same for ids and numbers, which records have in `field`. Else a name might be sent in their place. */
  choicesByKey(request: Request, field: string) {
    return this.parsed(request, value => readChoices(value, byKey(field)));
  }

  /**
   * One record. Without the fields `needed` it is another one than asked for; of fields that are named together, any
   * one is enough. Where none is named, the record may hold anything, and so may be empty.
   */
  record<T extends object>(request: Request, ...needed: (Field<T> | Field<T>[])[]): Observable<T | null> {
    if (!needed.length)
      return this.recordOrText<T>(request).pipe(map(found => (typeof found === 'string' ? null : (found as T | null))));
    return this.parsed(request, value => {
      if (!isRecord(value)) return undefined;
      const record = value as T;
      const isWhole = needed.every(fields => [fields].flat().some(field => record[field as Field<T>] !== undefined));
      return isWhole ? record : undefined;
    });
  }

  /** A record that there may not be yet. Whatever the server sends in its place, it is empty then. */
  recordOrEmpty<T extends object>(request: Request): Observable<Partial<T> | null> {
    return this.recordOrText<T>(request).pipe(map(found => (typeof found === 'string' ? {} : found)));
  }

  /**
   * The same for whoever has to know how sure that is: a record is empty where the server sends nothing at all, and what
   * else it says stays as it is. `read` finds a record that is wrapped in another, or nothing.
   */
  recordOrText<T extends object, A extends object = T>(
    request: Request,
    read = (answer: A): Partial<T> | undefined => answer as unknown as T,
  ): Observable<Partial<T> | string | null> {
    return this.reply<A>(request).pipe(
      map(reply => {
        if (!reply.answered) return reply.value === null ? {} : null;
        const { value, text } = reply;
        if (isEmptyResponse(value)) return {};
        return (isRecord(value) && !isRefusal(knownOf(value)) && read(value)) || text;
      }),
    );
  }

  /** The same with a list in it, which is empty where the record is, or where it lacks one. */
  recordWithList<T extends object>(request: Request, list: Field<T>): Observable<T | null> {
    return this.recordOrEmpty<T>(request).pipe(map(record => parseRecordWithList<T>(record, list) ?? null));
  }

  /** A plain text. */
  text(request: Request): Observable<string | null> {
    return this.exchange(request).pipe(map(({ status, text }) => (isAnswer(status, text) ? textIn(text) : null)));
  }

  /** A text where any may come. A record or a list is none: servers explain a no in one. */
  plainText(request: Request): Observable<string | null> {
    return this.text(request).pipe(map(text => (typeof parseJson<unknown>(text) === 'object' ? null : text)));
  }

  /** For answers of several kinds, also `null`: `read` picks what it knows, and nothing from any other. */
  parsed<T>(request: Request, read: (value: unknown) => T | undefined): Observable<T | null> {
    return this.reply(request).pipe(
      map(({ value }) => (value === undefined ? null : (parseResponse(value, read) ?? null))),
    );
  }

  /** Whatever the server says, for those who judge its words. */
  reply<T>(request: Request): Observable<Reply<T>> {
    return this.exchange(request).pipe(map(readReply<T>));
  }

  /** Reports the transfer's progress, then the content. A failure ends the stream with the error. */
  download(url: string): Observable<HttpEvent<Blob>> {
    const options = { headers: credentialFor(url), reportProgress: true, responseType: 'blob' as const };
    return this.whileSessionLasts(
      this.http.request(new HttpRequest('GET', url, options)) as Observable<HttpEvent<Blob>>,
    );
  }

  /** Delivers failures as values too. */
  exchange({ method, url, body }: Request): Observable<Exchange> {
    const sent = { body: packed(body), headers: headersFor(method, url, body), observe: 'response' as const };
    const answer = this.http.request(method, url, { ...sent, responseType: 'text' }).pipe(
      map(({ status, statusText, body: text }) => ({ status, statusText, text: text ?? '' })),
      catchError((failure: HttpErrorResponse) => {
        log(method, url, failure);
        const { status, statusText, error } = failure;
        return of({ status, statusText, text: typeof error === 'string' ? error : '' });
      }),
    );
    return this.whileSessionLasts(answer);
  }

  /** What was sent by then is not cancelled: a log-out tells the server to send this phone no more notifications. */
  private whileSessionLasts<T>(answer: Observable<T>): Observable<T> {
    const { session } = this;
    const { sessionNumber } = session;
    const isOver = () => session.sessionNumber !== sessionNumber;
    const kept = answer.pipe(share({ resetOnRefCountZero: () => (isOver() ? NEVER : of(undefined)) }));
    return defer(() => (isOver() ? EMPTY : kept.pipe(takeUntil(session.ended)))).pipe(
      throwIfEmpty(() => new SessionEndedError()),
    );
  }
}

export const isRecordList = <T extends object>(value: unknown): value is T[] =>
  Array.isArray(value) && value.every(record => isRecord(record) && !isRefusal(record));

/** A record with a list in it. Servers write null in place of an empty one, leave it out, or send nothing but that. */
export function parseRecordWithList<T extends object>(answer: unknown, field: Field<T>): T | undefined {
  if (Array.isArray(answer) && !answer.length) return { [field]: answer } as T;
  if (!isRecord(answer)) return undefined;
  const list = (answer as T)[field] ?? (isRefusal(answer) ? undefined : []);
  return isRecordList(list) ? ({ ...answer, [field]: list } as T) : undefined;
}

/** Proxies and maintenance pages answer anything with a page of their own. Other documents may quote one. */
const isPage = (text: string) =>
  /^\s*</.test(text) && /<(!doctype|html|head|body)\b/i.test(text.split('<![CDATA[', 1)[0]);
const isAnswer = (status: number, text: string) => status >= 200 && status < 300 && !isPage(text);

/** Some servers write a text as JSON, and some end its line. */
function textIn(text: string) {
  const written = parseJson<unknown>(text);
  return typeof written === 'string' ? written : text.trim();
}

/** Some values that are not there were once sent as these words, and come back so. */
export function readJson<T = unknown>(text?: string) {
  const value = parseJson<T>(text);
  return /"(null|undefined)"/.test(text ?? '') ? (withoutWords(value) as T | undefined) : value;
}

/** Empties them where they stand. While it parses, that would take a long list several times as long. */
function withoutWords(value: unknown) {
  if (value === 'null' || value === 'undefined') return '';
  if (isObject(value)) {
    const fields = value as Record<string, unknown>;
    for (const key of Object.keys(fields)) fields[key] = withoutWords(fields[key]);
  }
  return value;
}

/** Reads JSON, plain text, and JSON that was written into a JSON text. */
export function readReply<T>({ status, text }: Pick<Exchange, 'status' | 'text'>): Reply<T> {
  if (!isAnswer(status, text)) return { answered: false };
  const written = readJson(text);
  if (written === null) return { answered: false, value: null };
  const inner = typeof written === 'string' ? readJson(written) : undefined;
  // A longer number would lose its last digits.
  const isExact = typeof written !== 'number' || Math.abs(written) <= Number.MAX_SAFE_INTEGER;
  const value = isObject(inner) ? inner : ((isExact ? written : undefined) ?? text.trim());
  return { answered: true, value: value as T, text: findMessage(value) };
}

const knownOf = (record: object) => Object.fromEntries(Object.entries(record).filter(([, value]) => hasValue(value)));

export const isEmptyResponse = (value: unknown) =>
  value === null || value === '' || value === noData || (isObject(value) && !Object.keys(value).length);

const json = 'application/json;charset=utf-8';

/** While the browser copies a long text the page stands still; a blob it takes as it is. */
function packed(body?: Body) {
  if (typeof body !== 'object' || body instanceof FormData) return body;
  const text = JSON.stringify(body);
  return text.length > 100_000 ? new Blob([text]) : text;
}

/** The browser itself writes the content type of form data, with its boundary. Deletes go without a credential. */
function headersFor(method: Request['method'], url: string, body?: Body) {
  const headers = method === 'DELETE' ? new HttpHeaders({ responseType: 'JSON' }) : credentialFor(url);
  return body === undefined || body instanceof FormData ? headers : headers.set('Content-Type', json);
}

/** The app's own servers know the installation by it, and nobody else may see it. */
function credentialFor(url: string) {
  const { web, fmsUrl, Admin } = environment.serverUrl;
  const headers = new HttpHeaders();
  if (![web, fmsUrl, Admin].some(server => isOn(server, url))) return headers;
  const { demo, localDemo } = environment.host;
  const isDemo = [demo, localDemo].includes(new URL(url, location.href).hostname);
  return headers.set('Authorization', `Basic ${environment.credential[isDemo ? 'demo' : 'live']}`);
}

/** Compares parsed addresses: a longer host name or path that merely begins alike is another server. */
function isOn(server: string, url: string) {
  if (!server) return false;
  const base = new URL(server, location.href);
  const asked = new URL(url, location.href);
  const path = base.pathname.replace(/\/$/, '');
  return asked.origin === base.origin && (asked.pathname === path || asked.pathname.startsWith(`${path}/`));
}

/**
 * Queries carry passwords and codes, and replies personal data: neither reaches the log. Outside gateways may take
 * their keys in the path too.
 */
function log(method: string, url: string, { status }: HttpErrorResponse) {
  const isOurs = Object.values(environment.serverUrl).some(server => isOn(server, url));
  console.error(`${method} ${isOurs ? new URL(url, location.href).pathname : 'outside'} ${status}`);
}
