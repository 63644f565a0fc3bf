import { provideHttpClient } from '@angular/common/http';
import { HttpTestingController, provideHttpClientTesting } from '@angular/common/http/testing';
import { TestBed } from '@angular/core/testing';
import { firstValueFrom } from 'rxjs';
import { beforeEach, expect, it, vi } from 'vitest';
import { AjaxService } from './ajax.service';

beforeEach(() => {
  TestBed.configureTestingModule({ providers: [provideHttpClient(), provideHttpClientTesting()] });
  vi.spyOn(console, 'error').mockImplementation(() => undefined);
});

it.each([
  { status: 200, text: '{"message":"success"}', json: { message: 'success' }, failure: { message: 'success' } },
  { status: 200, text: 'persisted', json: null, failure: { statusText: 'OK', error: { text: 'persisted' } } },
  { status: 200, text: '', json: null, object: {}, failure: { statusText: 'OK', error: { text: '' } } },
  { status: 500, text: 'Busy', json: null, failure: { status: 500, statusText: 'Fine', error: 'Busy' } },
  { status: 500, text: '{"a":1}', json: null, failure: { status: 500, error: { a: 1 } } },
])('delivers the response $status "$text"', async ({ status, text, json, object, failure }) => {
  const ajax = TestBed.inject(AjaxService);
  const expectedText = status === 200 ? text : null;
  for (const [response, expectedValue] of [
    [ajax.ajaxGet('/x'), json],
    [ajax.ajaxGetWithString('/x'), expectedText],
    [ajax.ajaxGetObject('/x'), object ?? expectedText],
    [ajax.ajaxDeleteWithString('/x'), expect.objectContaining(failure)],
  ] as const) {
    const value = firstValueFrom<unknown>(response);
    TestBed.inject(HttpTestingController).expectOne('/x').flush(text, { status, statusText: 'Fine' });
    expect(await value).toEqual(expectedValue);
  }
});
