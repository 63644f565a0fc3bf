import { HttpClient, HttpErrorResponse, HttpEvent, HttpHeaders, HttpRequest } from '@angular/common/http';
import { inject, Injectable } from '@angular/core';
import { catchError, forkJoin, map, Observable, of } from 'rxjs';
import { edition } from '@env/editions';
import { environment } from '@env/environment';
import { CommonService } from '../common.service';

/** A failed request as a value. A 200 reply that is no JSON arrives as one too, with its text in `error.text`. */
export interface FailureRecord {
  status: number;
  /** "OK" for status 200 only, whatever the connection called the status. */
  statusText: string;
  error: unknown;
}

type Method = 'GET' | 'POST' | 'PUT' | 'DELETE';
/** A text is taken for JSON that the caller has written already. */
type Body = object | string | number;

/** The key under which the app's own store keeps the addresses of downloaded files, newest first. */
export const File_Key = 'files';

/**
 * The one REST client. Callers give whole addresses. A request never ends in an error: its failure arrives as
 * null or, where a method says so, as the failure record. Nothing is repeated or cached, since some GET
 * requests change data.
 */
@Injectable({ providedIn: 'root' })
export class AjaxService {
  private readonly http = inject(HttpClient);
  private readonly common = inject(CommonService);

  ajaxGet<T>(url: string) {
    return this.json<T>('GET', url).pipe(this.handleError('GET', url));
  }

  ajaxGetPerference<T>(url: string) {
    return this.ajaxGet<T>(url);
  }

  ajaxGetJson<T>(url: string) {
    return this.ajaxGet<T>(url);
  }

  ajaxGetWithString(url: string) {
    return this.text('GET', url).pipe(this.handleError('GET', url));
  }

  ajaxGetWithErr(url: string) {
    return this.ajaxGetWithString(url);
  }

  /** An empty reply arrives as an empty object. */
  ajaxGetObject(url: string): Observable<string | object | null> {
    return this.ajaxGetWithString(url).pipe(map(text => (text === '' ? {} : text)));
  }

  ajaxGetWithBody(url: string) {
    return this.ajaxGetObject(url);
  }

  /** Reports the transfer's progress, then the content. A failure ends the stream with the error. */
  ajaxGetFile(url: string): Observable<HttpEvent<Blob>> {
    return this.http.request(
      new HttpRequest('GET', url, { headers: credentialFor(url), reportProgress: true, responseType: 'blob' }),
    ) as Observable<HttpEvent<Blob>>;
  }

  ajaxPostWithBody<T>(url: string, body: Body) {
    return this.json<T>('POST', url, body).pipe(this.handleError('POST', url));
  }

  ajaxPostMethod<T>(url: string, body: Body): Observable<T | FailureRecord> {
    return this.json<T>('POST', url, body).pipe(this.failureAsValue('POST', url));
  }

  ajaxPostWithString(url: string, body: Body) {
    return this.text('POST', url, body).pipe(this.handleError('POST', url));
  }

  ajaxPostWithErrorBody(url: string, body: Body) {
    return this.ajaxPostWithString(url, body);
  }

  /** All parameters stand in the address. */
  ajaxPostMethodWithoutData(url: string) {
    return this.text('POST', url).pipe(this.handleError('POST', url));
  }

  ajaxPostWithFile<T>(url: string, body: Body) {
    return this.ajaxPostWithBody<T>(url, body);
  }

  ajaxPutMethod(url: string, body: Body) {
    return this.text('PUT', url, body).pipe(this.handleError('PUT', url));
  }

  ajaxPutMethod2<T>(url: string, body: Body) {
    return this.json<T>('PUT', url, body).pipe(this.handleError('PUT', url));
  }

  ajaxDeleteWithString<T>(url: string): Observable<T | FailureRecord> {
    return this.ajaxDeleteWithBody<T>(url);
  }

  /** The servers expect deletes without a credential. */
  ajaxDeleteWithBody<T>(url: string, body?: Body): Observable<T | FailureRecord> {
    return this.delete<T>(url, body).pipe(this.failureAsValue('DELETE', url));
  }

  /** Hands the report, or the failure record, to the callback together with the result's route. */
  ajaxReportServices<T>(
    reportName: string,
    body: Body,
    outputRoute: string,
    callback: (report: T | FailureRecord, outputRoute: string) => void,
  ) {
    const server = environment.serverUrl[edition().reportServer];
    this.ajaxPostMethod<T>(server + reportName, body).subscribe(report => callback(report, outputRoute));
  }

  /** One PUT for each element, all at once; delivers the replies in the elements' order. */
  requestDataFromMultipleSources(url: string, elements: { type: unknown; id: unknown }[]) {
    return forkJoin(elements.map(({ type, id }) => this.text('PUT', url, { type, id })));
  }

  deleteMultipleData<T>(url: string, elements: { type: unknown; id: unknown }[]) {
    return forkJoin(elements.map(({ type, id }) => this.delete<T>(url, { type, id })));
  }

  /** For the console only; the user hears of a failure from the caller. */
  toast() {
    console.error('Something went wrong');
  }

  private json<T>(method: Method, url: string, body?: Body) {
    return this.http.request<T>(method, url, { body: packed(body), headers: headersFor(url, body) });
  }

  private text(method: Method, url: string, body?: Body) {
    return this.http.request(method, url, { body: packed(body), headers: headersFor(url, body), responseType: 'text' });
  }

  private delete<T>(url: string, body?: Body) {
    const headers = new HttpHeaders({ responseType: 'JSON', ...(body !== undefined && jsonContent) });
    return this.http.delete<T>(url, { headers, body });
  }

  private handleError<T>(method: Method, url: string) {
    return catchError<T, Observable<null>>((failure: HttpErrorResponse) => {
      if (this.common.isLoading) void this.common.dismissLoader();
      log(method, url, failure);
      return of(null);
    });
  }

  private failureAsValue<T>(method: Method, url: string) {
    return catchError<T, Observable<FailureRecord>>((failure: HttpErrorResponse) => {
      if (failure.status !== 200) log(method, url, failure);
      return of(failureRecord(failure));
    });
  }
}

export const failureRecord = ({ status, statusText, error }: HttpErrorResponse): FailureRecord => ({
  status,
  statusText: status === 200 ? 'OK' : statusText === 'OK' ? '' : statusText,
  error,
});

const jsonContent = { 'Content-Type': 'application/json;charset=utf-8' };

/** While the browser copies a long text the page stands still; a blob it takes as it is. */
function packed(body?: Body) {
  if (typeof body !== 'object' || body instanceof FormData) return body;
  const text = JSON.stringify(body);
  return text.length > 100_000 ? new Blob([text]) : text;
}

/** The browser itself writes the content type of form data, with its boundary. */
function headersFor(url: string, body?: Body) {
  const headers = credentialFor(url);
  return body === undefined || body instanceof FormData
    ? headers
    : headers.set('Content-Type', jsonContent['Content-Type']);
}

function credentialFor(url: string) {
  const { web, fmsUrl, Admin } = environment.serverUrl;
  const headers = new HttpHeaders();
  if (![web, fmsUrl, Admin].some(server => isOn(server, url))) return headers;
  const { demo, localDemo } = environment.host;
  const isDemo = [demo, localDemo].includes(new URL(url, location.href).hostname);
  return headers.set('Authorization', `Basic ${environment.credential[isDemo ? 'demo' : 'live']}`);
}

/** Compares parsed addresses: a longer host name or path that merely begins alike is another server. */
export function isOn(server: string, url: string) {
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
function log(method: Method, url: string, { status }: HttpErrorResponse) {
  const isOurs = Object.values(environment.serverUrl).some(server => isOn(server, url));
  console.error(`${method} ${isOurs ? new URL(url, location.href).pathname : 'outside'} ${status}`);
}
