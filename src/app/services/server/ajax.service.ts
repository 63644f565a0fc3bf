import { inject, Injectable } from '@angular/core';
import { forkJoin, map, Observable, tap } from 'rxjs';
import { edition } from '@env/editions';
import { environment } from '@env/environment';
import { Dialogs } from '../dialogs';
import { parseJson } from '../json';
import { Body, Request } from './request';
import { Exchange, Server } from './server';

/** A failed request as a value. A 200 reply that is no JSON arrives as one too, with its text in `error.text`. */
interface FailureRecord {
  status: number;
  /** "OK" for status 200 only, whatever the connection called the status. */
  statusText: string;
  error: unknown;
}

/**
 * Sends requests to whole addresses and hands back whatever is answered; a failure arrives as null or, where a method
 * says so, as a record. Screens take `Server` and `Answers`, which also judge the answer.
 */
@Injectable({ providedIn: 'root' })
export class AjaxService {
  private readonly dialogs = inject(Dialogs);
  private readonly server = inject(Server);

  readonly ajaxGet = <T>(url: string) => this.json<T>({ method: 'GET', url });
  readonly ajaxGetPerference = this.ajaxGet;
  readonly ajaxGetJson = this.ajaxGet;
  readonly ajaxGetWithString = (url: string) => this.text({ method: 'GET', url });
  readonly ajaxGetWithErr = this.ajaxGetWithString;
  /** An empty reply arrives as an empty object. */
  readonly ajaxGetObject = (url: string) => this.ajaxGetWithString(url).pipe(map(text => (text === '' ? {} : text)));
  readonly ajaxGetWithBody = this.ajaxGetObject;

  readonly ajaxPostWithBody = <T>(url: string, body: Body) => this.json<T>({ method: 'POST', url, body });
  readonly ajaxPostWithFile = this.ajaxPostWithBody;
  readonly ajaxPostMethod = <T>(url: string, body: Body) => this.failure<T>({ method: 'POST', url, body });
  readonly ajaxPostWithString = (url: string, body: Body) => this.text({ method: 'POST', url, body });
  readonly ajaxPostWithErrorBody = this.ajaxPostWithString;
  /** All parameters stand in the address. */
  readonly ajaxPostMethodWithoutData = (url: string) => this.text({ method: 'POST', url });

  readonly ajaxPutMethod = (url: string, body: Body) => this.text({ method: 'PUT', url, body });
  readonly ajaxPutMethod2 = <T>(url: string, body: Body) => this.json<T>({ method: 'PUT', url, body });

  readonly ajaxDeleteWithBody = <T>(url: string, body?: Body) => this.failure<T>({ method: 'DELETE', url, body });
  readonly ajaxDeleteWithString = <T>(url: string) => this.ajaxDeleteWithBody<T>(url);

  readonly ajaxGetFile = (url: string) => this.server.download(url);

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

  /** One request for each element, all at once; delivers the replies in the elements' order. */
  requestDataFromMultipleSources(url: string, elements: { type: unknown; id: unknown }[]) {
    return forkJoin(elements.map(({ type, id }) => this.ajaxPutMethod(url, { type, id })));
  }

  deleteMultipleData<T>(url: string, elements: { type: unknown; id: unknown }[]) {
    return forkJoin(elements.map(({ type, id }) => this.ajaxDeleteWithBody<T>(url, { type, id })));
  }

  /** For the console only; the user hears of a failure from the caller. */
  toast() {
    console.error('Something went wrong');
  }

  private text(request: Request) {
    return this.exchange(request).pipe(map(({ status, text }) => (isOk(status) ? text : null)));
  }

  private json<T>(request: Request) {
    return this.exchange(request).pipe(map(({ status, text }) => (isOk(status) ? (parseJson<T>(text) ?? null) : null)));
  }

  private failure<T>(request: Request): Observable<T | FailureRecord> {
    return this.server.exchange(request).pipe(
      map(exchange => {
        const value = isOk(exchange.status) ? parseJson<T>(exchange.text) : undefined;
        return value === undefined ? failureRecord(exchange) : value;
      }),
    );
  }

  /** Whoever asked behind the loader may forget it after a failure. */
  private exchange(request: Request) {
    return this.server
      .exchange(request)
      .pipe(tap(({ status }) => void (!isOk(status) && this.dialogs.isLoading && this.dialogs.dismissLoader())));
  }
}

const isOk = (status: number) => status >= 200 && status < 300;

const failureRecord = ({ status, statusText, text }: Exchange): FailureRecord => ({
  status,
  statusText: status === 200 ? 'OK' : statusText === 'OK' ? '' : statusText,
  error: status === 200 ? { text } : (parseJson(text) ?? text),
});
