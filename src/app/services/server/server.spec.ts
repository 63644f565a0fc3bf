import { provideHttpClient } from '@angular/common/http';
import { HttpTestingController, provideHttpClientTesting } from '@angular/common/http/testing';
import { TestBed } from '@angular/core/testing';
import { firstValueFrom, Observable } from 'rxjs';
import { beforeEach, expect, it, vi } from 'vitest';
import { environment } from '@env/environment';
import { Session } from '../session/session';
import { get, toPathSegments, post, remove, Request } from './request';
import { readReply, Server, SessionEndedError, parseRecordWithList } from './server';

let server: Server;
let http: HttpTestingController;
const htmlPage = '<!DOCTYPE html><html><body>Maintenance</body></html>';

beforeEach(() => {
  TestBed.configureTestingModule({ providers: [provideHttpClient(), provideHttpClientTesting()] });
  server = TestBed.inject(Server);
  http = TestBed.inject(HttpTestingController);
  vi.spyOn(console, 'error').mockImplementation(() => undefined);
  vi.spyOn(console, 'warn').mockImplementation(() => undefined);
});

type Load = (request: Request) => Observable<unknown>;

/** Calls a method of `Server`, and returns what it emits when the server sends `response`. */
async function loadWithResponse(load: Load, response: string) {
  const value = firstValueFrom(load(get('/x')));
  http.expectOne('/x').flush(response);
  return value;
}

const refusals = [
  '{"error":"x"}',
  '{"success":false}',
  '{"message":"Try later"}',
  '{"timestamp":1,"status":500,"error":"x","path":"/x"}',
];
const invalidResponses = ['null', '', htmlPage, '7', '[null]', '["a"]', ...refusals];

it('loadList delivers null for anything but a list of records', async () => {
  const createLoad =
    (emptyListText?: string): Load =>
    request =>
      server.loadList(request, emptyListText);
  const loadList = createLoad();
  const listsWithRefusal = refusals.map(refusal => `[{"a":1},${refusal}]`);
  for (const response of [...invalidResponses, ...listsWithRefusal, '{}', '{"data":[]}']) {
    expect(await loadWithResponse(loadList, response), response).toBeNull();
  }
  expect(await loadWithResponse(loadList, '[{"a":1,"message":""}]')).toEqual([{ a: 1, message: '' }]);
  for (const response of ['No Data', '"No Data"']) {
    expect(await loadWithResponse(loadList, response), response).toEqual([]);
  }
  expect(await loadWithResponse(createLoad(''), '')).toEqual([]);
});

it.each([
  [{ name: 'a', data: [{ sales: 1 }] }, [{ sales: 1 }]],
  [{ name: 'a', data: null }, []],
  [{ name: 'a', message: 'Not assigned yet', data: null }, []],
  [{ status: 'error', message: 'No data available', data: null }, []],
  [{}, []],
  [{ message: 'No such vehicle', data: null }, []],
  [{ message: 'No such vehicle' }, undefined],
  [{ data: [null] }, undefined],
  [[], []],
  [[{ data: [] }], undefined],
  ['No Data', undefined],
])('the response %o contains the list %o', (response, data) => {
  expect(parseRecordWithList<{ data: object[] }>(response, 'data')?.data).toEqual(data);
});

it('loadChoices skips empty entries, and delivers numbers and one text of each record as strings', async () => {
  const loadChoices: Load = request => server.loadChoices(request);
  for (const response of [htmlPage, '{}', '[{}]', 'Later']) {
    expect(await loadWithResponse(loadChoices, response), response).toBeNull();
  }
  const cases: [response: string, choices: string[]][] = [
    ['No Data', []],
    ['["a",null,"",0]', ['a', '0']],
    ['[{"id":1,"name":"a"},{"no":7},{"id":"7","model":"b"}]', ['a', '7', 'b']],
    ['[{"code":"x","placeName":"a"},{"place":"b","since":"x"}]', ['a', 'b']],
    ['[{"tripId":"4","routeName":""},{"tripId":"5","routeName":null}]', []],
  ];
  for (const [response, choices] of cases) {
    expect(await loadWithResponse(loadChoices, response), response).toEqual(choices);
  }
});

it('loadChoicesByKey delivers the values under a key, ignoring its case', async () => {
  const loadIds: Load = request => server.loadChoicesByKey(request, 'id');
  const loadPlateNumbers: Load = request => server.loadChoicesByKey(request, 'plateNo');
  const listsWithRefusal = refusals.map(refusal => `["a",${refusal}]`);
  for (const response of [htmlPage, 'null', '{}', 'Later', ...listsWithRefusal]) {
    expect(await loadWithResponse(loadIds, response), response).toBeNull();
  }
  expect(await loadWithResponse(loadIds, '[{"name":"a","place":"b"}]')).toBeNull();
  expect(await loadWithResponse(loadIds, 'No Data')).toEqual([]);
  const mixedList = '["a",null,{"id":7,"name":"b"},{"id":"a"},{"id":null,"name":"c"},{}]';
  expect(await loadWithResponse(loadIds, mixedList)).toEqual(['a', '7']);
  const vehicles = '[{"plateno":"a","vin":"b"},{"name":"c"},{"vin":"d","x":"e"}]';
  expect(await loadWithResponse(loadPlateNumbers, vehicles)).toEqual(['a', 'c']);
});

it('loadPlainText delivers texts, and null for records', async () => {
  const loadPlainText: Load = request => server.loadPlainText(request);
  for (const response of [htmlPage, ...refusals]) {
    expect(await loadWithResponse(loadPlainText, response), response).toBeNull();
  }
  const xmlWithHtml = `<kml><description><![CDATA[${htmlPage}]]></description></kml>`;
  for (const response of ['', '0', 'Unchanged', xmlWithHtml]) {
    expect(await loadWithResponse(loadPlainText, response), response).toBe(response);
  }
  for (const response of ['"Unchanged"', 'Unchanged\n']) {
    expect(await loadWithResponse(loadPlainText, response), response).toBe('Unchanged');
  }
});

it("a record that doesn't exist yet is delivered as an empty record, or as the server's message", async () => {
  const loadRecordOrEmpty: Load = request => server.loadRecordOrEmpty(request);
  const loadRecordOrText: Load = request => server.loadRecordOrText(request);
  const messages = [
    ['Device not in stock', 'Device not in stock'],
    ['{"message":"java.lang.NullPointerException","data":null}', 'java.lang.NullPointerException'],
    ['{"success":false}', ''],
    ['[{"a":1}]', ''],
  ];
  for (const [response, text] of messages) {
    expect(await loadWithResponse(loadRecordOrEmpty, response), response).toEqual({});
    expect(await loadWithResponse(loadRecordOrText, response), response).toBe(text);
  }
  for (const load of [loadRecordOrEmpty, loadRecordOrText]) {
    for (const response of ['', 'null', 'No Data', '[]', '{}']) {
      expect(await loadWithResponse(load, response), response).toEqual({});
    }
    expect(await loadWithResponse(load, htmlPage)).toBeNull();
    expect(await loadWithResponse(load, '{"a":1,"message":"Success"}')).toEqual({ a: 1, message: 'Success' });
  }
});

it('loadRecord delivers null if a required field is missing', async () => {
  const loadRecord: Load = request => server.loadRecord<{ id: number }>(request, { requiredField: 'id' });
  for (const response of [...invalidResponses, '[]', '{}']) {
    expect(await loadWithResponse(loadRecord, response), response).toBeNull();
  }
  expect(await loadWithResponse(loadRecord, '{"id":0}')).toEqual({ id: 0 });

  const loadWithIdOrName: Load = request =>
    server.loadRecord<{ id: number; name: string }>(request, { anyOf: ['id', 'name'] });
  const loadAnyRecord: Load = request => server.loadRecord<Record<string, number>>(request);
  for (const load of [loadWithIdOrName, loadAnyRecord]) {
    for (const response of refusals) expect(await loadWithResponse(load, response), response).toBeNull();
    expect(await loadWithResponse(load, '{"name":null}')).toEqual({ name: null });
  }
  for (const response of ['', 'null', 'No Data', '[]', '{}']) {
    expect(await loadWithResponse(loadWithIdOrName, response), response).toBeNull();
    expect(await loadWithResponse(loadAnyRecord, response), response).toEqual({});
  }
});

it('a response that the app cannot use is logged without its values', async () => {
  const loadList: Load = request => server.loadList(request);
  const loadIds: Load = request => server.loadChoicesByKey(request, 'id');
  const loadRecord: Load = request => server.loadRecord<{ id: number }>(request, { requiredField: 'id' });
  const loadRecordWithList: Load = request => server.loadRecordWithList<{ data: object[] }>(request, 'data');
  const loadPlainText: Load = request => server.loadPlainText(request);
  const recordWith12Keys = JSON.stringify(Object.fromEntries([...'abcdefghijkl'].map(key => [key, 7])));
  const cases: [load: Load, response: string, warning: string][] = [
    [loadList, '{"message":"Try later"}', 'an object with the key message. Expected a list of records.'],
    [
      loadList,
      '[{"a":1},{"error":"x"}]',
      'a list that contains an object with the key error. Expected a list of records.',
    ],
    [loadList, '[{"a":1},null]', 'a list that contains null. Expected a list of records.'],
    [
      loadIds,
      '[{"a":1,"b":2}]',
      'a list that contains an object with the keys a, b. Expected a list of records with "id".',
    ],
    [
      loadRecord,
      recordWith12Keys,
      'an object with the keys a, b, c, d, e, f, g, h, i, j and 2 more. Expected a record with "id".',
    ],
    [loadRecordWithList, '{"data":"x"}', 'a string in "data". Expected a list of records in "data".'],
    [loadPlainText, '{"a":1}', 'an object with the key a. Expected a text.'],
    [loadPlainText, htmlPage, 'an HTML page.'],
    [loadList, 'null', 'null. Expected a list of records.'],
    [loadList, '', 'an empty text. Expected a list of records.'],
  ];
  const { mock } = vi.mocked(console.warn).mockClear();
  for (const [load, response] of cases) await loadWithResponse(load, response);
  const warnings = cases.map(([, , warning]) => [`Unexpected response to GET outside: ${warning}`]);
  expect(mock.calls).toEqual(warnings);

  await loadWithResponse(loadRecordWithList, '{"message":"No such vehicle"}');
  expect(mock.calls).toHaveLength(cases.length);
});

it.each([
  ['{"message":"Success"}', 'Success'],
  ['"{\\"message\\":\\"Success\\"}"', 'Success'],
  ['{"message":null,"error":"Not yours"}', 'Not yours'],
  ['{"Message":"","Error Message":"Company already exist."}', 'Company already exist.'],
  ['persisted', 'persisted'],
  ['"persisted"', 'persisted'],
  ['persisted\r\n', 'persisted'],
  ['0', '0'],
  ['90071992547409931\n', '90071992547409931'],
  ['', ''],
  [htmlPage, undefined],
  ['null', undefined],
])('the response %s contains the message %s', (text, message) => {
  const reply = readReply({ status: 200, text });
  expect(reply.isUsable ? reply.text : undefined).toBe(message);
});

it('the strings "null" and "undefined" become empty strings, unless they are part of a text', () => {
  const device = { sim2: 'undefined', provider: 'null', comment: 'null and void' };
  const cleanedDevice = { sim2: '', provider: '', comment: 'null and void' };
  for (const text of [JSON.stringify([device]), JSON.stringify(JSON.stringify([device]))])
    expect(readReply({ status: 200, text })).toMatchObject({ value: [cleanedDevice] });
});

it('URLs are encoded, and only the own servers receive the credential and appear in logs', () => {
  Object.assign(environment.serverUrl, { web: 'https://fleet.example/api' });
  const requests = [
    post(`/login${toPathSegments('a/b', 7)}`, { a: 1 }, { from: 'a&b', none: null, empty: undefined }),
    get('https://fleet.example/apis/x'),
    remove('/user/7', { password: 'secret' }),
  ];
  for (const request of requests) server.loadText(request).subscribe();
  const sentRequests = http.match(() => true);
  expect(sentRequests[0].request.urlWithParams).toBe('https://fleet.example/api/login/a%2Fb/7?from=a%26b&none&empty=');
  expect(sentRequests.map(({ request }) => request.headers.has('Authorization'))).toEqual([true, false, false]);
  sentRequests[2].flush('', { status: 500, statusText: 'Error' });
  expect(console.error).toHaveBeenLastCalledWith('DELETE /api/user/7 500');
  sentRequests[0].flush(htmlPage);
  expect(console.warn).toHaveBeenLastCalledWith('Unexpected response to POST /api/login/…/7: an HTML page.');
  environment.serverUrl.web = '';
  expect(get('//sensorise/bills').url).toBe(`${location.origin}//sensorise/bills`);
});

it('the end of a session stops waiting callers, but cancels no request', async () => {
  const [pendingResponse, cancelledResponse, laterResponse] = ['/pending', '/cancelled', '/later'].map(path =>
    server.loadText(get(path)),
  );
  const text = firstValueFrom(pendingResponse);
  cancelledResponse.subscribe().unsubscribe();
  TestBed.inject(Session).clear();
  await expect(text).rejects.toThrow(SessionEndedError);
  await expect(firstValueFrom(laterResponse)).rejects.toThrow(SessionEndedError);
  expect(http.match(() => true).map(({ request, cancelled }) => [request.url, cancelled])).toEqual([
    [expect.stringContaining('/pending'), false],
    [expect.stringContaining('/cancelled'), true],
  ]);
});
