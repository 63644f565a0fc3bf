import { inject, Injectable } from '@angular/core';
import { forkJoin, map, Observable, tap } from 'rxjs';
import { edition } from '@env/editions';
import { environment } from '@env/environment';
import { Dialogs } from '../dialogs';
import { parseJson } from '../json';
import { Body, Request } from './request';
import { RawResponse, Server } from './server';

/**
 * Describes a failed request, or a successful one whose response isn't valid JSON. For status 200, `error.text`
 * contains the response body. For any other status, `error` is the body itself, parsed if it's JSON.
 */
interface FailureRecord {
  status: number;
  /** Always "OK" for status 200. If a server sends "OK" with any other status, this is empty. */
  statusText: string;
  error: unknown;
}

/**
 * Sends requests to full URLs and emits the responses, even if they report an error. If a request fails or doesn't
 * return the expected JSON, most methods emit `null`, and some emit a `FailureRecord`. Screens use `Server` and
 * `ServerActions` instead, which also check the response.
 */
@Injectable({ providedIn: 'root' })
export class AjaxService {
  private readonly dialogs = inject(Dialogs);
  private readonly server = inject(Server);

  readonly ajaxGet = <T>(url: string) => this.sendForJson<T>({ method: 'GET', url });
  readonly ajaxGetPerference = this.ajaxGet;
  readonly ajaxGetJson = this.ajaxGet;
  readonly ajaxGetWithString = (url: string) => this.sendForText({ method: 'GET', url });
  readonly ajaxGetWithErr = this.ajaxGetWithString;
  /** Emits an empty object if the response is empty. */
  readonly ajaxGetObject = (url: string) => this.ajaxGetWithString(url).pipe(map(text => (text === '' ? {} : text)));
  readonly ajaxGetWithBody = this.ajaxGetObject;

  readonly ajaxPostWithBody = <T>(url: string, body: Body) => this.sendForJson<T>({ method: 'POST', url, body });
  readonly ajaxPostWithFile = this.ajaxPostWithBody;
  readonly ajaxPostMethod = <T>(url: string, body: Body) => this.sendForJsonOrFailure<T>({ method: 'POST', url, body });
  readonly ajaxPostWithString = (url: string, body: Body) => this.sendForText({ method: 'POST', url, body });
  readonly ajaxPostWithErrorBody = this.ajaxPostWithString;
  /** For requests whose parameters are all in the URL. */
  readonly ajaxPostMethodWithoutData = (url: string) => this.sendForText({ method: 'POST', url });

  readonly ajaxPutMethod = (url: string, body: Body) => this.sendForText({ method: 'PUT', url, body });
  readonly ajaxPutMethod2 = <T>(url: string, body: Body) => this.sendForJson<T>({ method: 'PUT', url, body });

  readonly ajaxDeleteWithBody = <T>(url: string, body?: Body) =>
    this.sendForJsonOrFailure<T>({ method: 'DELETE', url, body });
  readonly ajaxDeleteWithString = <T>(url: string) => this.ajaxDeleteWithBody<T>(url);

  readonly ajaxGetFile = (url: string) => this.server.download(url);

  /** Loads a report, then calls `callback` with the report (or the failure record) and `outputRoute`. */
  ajaxReportServices<T>(
    reportName: string,
    body: Body,
    outputRoute: string,
    callback: (report: T | FailureRecord, outputRoute: string) => void,
  ) {
    const server = environment.serverUrl[edition().reportServer];
    this.ajaxPostMethod<T>(server + reportName, body).subscribe(report => callback(report, outputRoute));
  }

  /**
   * Sends one request per element, all in parallel, and emits the responses together, in the same order as the
   * elements.
   */
  requestDataFromMultipleSources(url: string, elements: { type: unknown; id: unknown }[]) {
    return forkJoin(elements.map(({ type, id }) => this.ajaxPutMethod(url, { type, id })));
  }

  deleteMultipleData<T>(url: string, elements: { type: unknown; id: unknown }[]) {
    return forkJoin(elements.map(({ type, id }) => this.ajaxDeleteWithBody<T>(url, { type, id })));
  }

  /** Despite its name, this only logs to the console. Callers have to inform the user themselves. */
  toast() {
    console.error('Something went wrong');
  }

  private sendForText(request: Request) {
    return this.sendAndCloseLoader(request).pipe(map(({ status, text }) => (isOk(status) ? text : null)));
  }

  private sendForJson<T>(request: Request) {
    return this.sendAndCloseLoader(request).pipe(
      map(({ status, text }) => (isOk(status) ? (parseJson<T>(text) ?? null) : null)),
    );
  }

  private sendForJsonOrFailure<T>(request: Request): Observable<T | FailureRecord> {
    return this.server.sendRaw(request).pipe(
      map(response => {
        const value = isOk(response.status) ? parseJson<T>(response.text) : undefined;
        return value === undefined ? toFailureRecord(response) : value;
      }),
    );
  }

  /** Sends a request. If it fails, we also close the loader, because some callers don't. */
  private sendAndCloseLoader(request: Request) {
    return this.server.sendRaw(request).pipe(
      tap(({ status }) => {
        if (!isOk(status) && this.dialogs.isLoading) void this.dialogs.dismissLoader();
      }),
    );
  }
}

const isOk = (status: number) => status >= 200 && status < 300;

function toFailureRecord({ status, statusText, text }: RawResponse): FailureRecord {
  const isInvalidJson = status === 200;
  if (isInvalidJson) return { status, statusText: 'OK', error: { text } };
  return { status, statusText: statusText === 'OK' ? '' : statusText, error: parseJson(text) ?? text };
}
