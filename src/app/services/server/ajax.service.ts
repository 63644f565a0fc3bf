import { inject, Injectable } from '@angular/core';
import { forkJoin, map, Observable, tap } from 'rxjs';
import { edition } from '@env/editions';
import { environment } from '@env/environment';
import { Dialogs } from '../dialogs';
import { parseJson } from '../json';
import { Body, Request } from './request';
import { RawResponse, Server } from './server';

/**
 * Describes a failed request, or a response with status 200 that isn't JSON. In the second case, `error.text` contains
 * the text of the response.
 */
interface FailureRecord {
  status: number;
  /** "OK" for status 200, and never for another status, even if the server sends it. */
  statusText: string;
  error: unknown;
}

/**
 * Sends requests to full URLs, and delivers the responses unchecked. After a failure, most methods deliver `null`, the
 * others a `FailureRecord`. Screens use `Server` and `ServerActions`, which also check the response.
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
  /** Delivers an empty response as an empty object. */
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

  /** Loads a report and passes it, or the failure record, to the callback, together with the route of the result. */
  ajaxReportServices<T>(
    reportName: string,
    body: Body,
    outputRoute: string,
    callback: (report: T | FailureRecord, outputRoute: string) => void,
  ) {
    const server = environment.serverUrl[edition().reportServer];
    this.ajaxPostMethod<T>(server + reportName, body).subscribe(report => callback(report, outputRoute));
  }

  /** Sends one request for each element, in parallel, and delivers the responses in the order of the elements. */
  requestDataFromMultipleSources(url: string, elements: { type: unknown; id: unknown }[]) {
    return forkJoin(elements.map(({ type, id }) => this.ajaxPutMethod(url, { type, id })));
  }

  deleteMultipleData<T>(url: string, elements: { type: unknown; id: unknown }[]) {
    return forkJoin(elements.map(({ type, id }) => this.ajaxDeleteWithBody<T>(url, { type, id })));
  }

  /** Logs a failure to the console. Callers inform the user themselves. */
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

  /** Sends a request. After a failure, also closes the loader, because some callers don't. */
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
