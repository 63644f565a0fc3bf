import { provideHttpClient } from '@angular/common/http';
import { HttpTestingController, provideHttpClientTesting } from '@angular/common/http/testing';
import { TestBed } from '@angular/core/testing';
import { firstValueFrom } from 'rxjs';
import { beforeEach, expect, it, vi } from 'vitest';
import { environment } from '@env/environment';
import { Session } from '../session/session';
import { get, post, remove, pathSegments } from './request';
import { readReply, Server, SessionEndedError, parseRecordWithList } from './server';

let server: Server;
let http: HttpTestingController;
const page = '<!DOCTYPE html><html><body>Maintenance</body></html>';

beforeEach(() => {
  TestBed.configureTestingModule({ providers: [provideHttpClient(), provideHttpClientTesting()] });
  server = TestBed.inject(Server);
  http = TestBed.inject(HttpTestingController);
  vi.spyOn(console, 'error').mockImplementation(() => undefined);
});

async function answered(ask: (request: ReturnType<typeof get>) => ReturnType<Server['loadText']>, body: string) {
  const answer = firstValueFrom(ask(get('/x')));
  http.expectOne('/x').flush(body);
  return answer;
}

const refusals = [
  '{"error":"x"}',
  '{"success":false}',
  '{"message":"Try later"}',
  '{"timestamp":1,"status":500,"error":"x","path":"/x"}',
];
const odd = ['null', '', page, '7', '[null]', '["a"]', ...refusals];

it('Server.list delivers null for anything but a list of records', async () => {
  const list = (none?: string) => (request: ReturnType<typeof get>) => server.loadList(request, none) as never;
  const refused = refusals.map(refusal => `[{"a":1},${refusal}]`);
  for (const body of [...odd, ...refused, '{}', '{"data":[]}']) expect(await answered(list(), body), body).toBeNull();
  expect(await answered(list(), '[{"a":1,"message":""}]')).toEqual([{ a: 1, message: '' }]);
  for (const body of ['No Data', '"No Data"']) expect(await answered(list(), body), body).toEqual([]);
  expect(await answered(list(''), '')).toEqual([]);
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
])('finds in %o the list %o', (answer, data) => {
  expect(parseRecordWithList<{ data: object[] }>(answer, 'data')?.data).toEqual(data);
});

it('Server.choices skips empty entries, and delivers numbers and one text of each record as strings', async () => {
  const words = (request: ReturnType<typeof get>) => server.loadChoices(request) as never;
  for (const body of [page, '{}', '[{}]', 'Later']) expect(await answered(words, body), body).toBeNull();
  expect(await answered(words, 'No Data')).toEqual([]);
  expect(await answered(words, '["a",null,"",0]')).toEqual(['a', '0']);
  expect(await answered(words, '[{"id":1,"name":"a"},{"no":7},{"id":"7","model":"b"}]')).toEqual(['a', '7', 'b']);
  expect(await answered(words, '[{"code":"x","placeName":"a"},{"place":"b","since":"x"}]')).toEqual(['a', 'b']);
  expect(await answered(words, '[{"tripId":"4","routeName":""},{"tripId":"5","routeName":null}]')).toEqual([]);
});

it('Server.choicesByKey delivers the values under a key, ignoring its case', async () => {
  const names = (field: string) => (request: ReturnType<typeof get>) =>
    server.loadChoicesByKey(request, field) as never;
  for (const body of [page, 'null', '{}', 'Later', ...refusals.map(refusal => `["a",${refusal}]`)])
    expect(await answered(names('id'), body), body).toBeNull();
  expect(await answered(names('id'), '[{"name":"a","place":"b"}]')).toBeNull();
  expect(await answered(names('id'), 'No Data')).toEqual([]);
  const mixed = '["a",null,{"id":7,"name":"b"},{"id":"a"},{"id":null,"name":"c"},{}]';
  expect(await answered(names('id'), mixed)).toEqual(['a', '7']);
  expect(await answered(names('plateNo'), '[{"plateno":"a","vin":"b"},{"name":"c"},{"vin":"d","x":"e"}]')).toEqual([
    'a',
    'c',
  ]);
});

it('Server.plainText delivers texts, and null for records', async () => {
  const word = (request: ReturnType<typeof get>) => server.loadPlainText(request);
  for (const body of [page, ...refusals]) expect(await answered(word, body), body).toBeNull();
  const track = `<kml><description><![CDATA[${page}]]></description></kml>`;
  for (const body of ['', '0', 'Unchanged', track]) expect(await answered(word, body), body).toBe(body);
  for (const body of ['"Unchanged"', 'Unchanged\n']) expect(await answered(word, body), body).toBe('Unchanged');
});

it('has an empty record where there is none yet, and tells what the server says in its place', async () => {
  const soFar = (request: ReturnType<typeof get>) => server.loadRecordOrEmpty(request) as never;
  const orWords = (request: ReturnType<typeof get>) => server.loadRecordOrText(request) as never;
  const inWords = [
    ['Device not in stock', 'Device not in stock'],
    ['{"message":"java.lang.NullPointerException","data":null}', 'java.lang.NullPointerException'],
    ['{"success":false}', ''],
    ['[{"a":1}]', ''],
  ];
  for (const [body, words] of inWords) {
    expect(await answered(soFar, body), body).toEqual({});
    expect(await answered(orWords, body), body).toBe(words);
  }
  for (const ask of [soFar, orWords]) {
    for (const body of ['', 'null', 'No Data', '[]', '{}']) expect(await answered(ask, body), body).toEqual({});
    expect(await answered(ask, page)).toBeNull();
    expect(await answered(ask, '{"a":1,"message":"Success"}')).toEqual({ a: 1, message: 'Success' });
  }
});

it('Server.record delivers null if a required field is missing', async () => {
  const record = (request: ReturnType<typeof get>) => server.loadRecord<{ id: number }>(request, 'id') as never;
  for (const body of [...odd, '[]', '{}']) expect(await answered(record, body), body).toBeNull();
  expect(await answered(record, '{"id":0}')).toEqual({ id: 0 });

  const any = (request: ReturnType<typeof get>) =>
    server.loadRecord<{ id: number; name: string }>(request, ['id', 'name']);
  const rates = (request: ReturnType<typeof get>) => server.loadRecord<Record<string, number>>(request);
  for (const ask of [any, rates]) {
    for (const body of refusals) expect(await answered(ask as never, body), body).toBeNull();
    expect(await answered(ask as never, '{"name":null}')).toEqual({ name: null });
  }
  for (const body of ['', 'null', 'No Data', '[]', '{}']) {
    expect(await answered(any as never, body), body).toBeNull();
    expect(await answered(rates as never, body), body).toEqual({});
  }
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
  [page, undefined],
  ['null', undefined],
])('reads %s as %s', (text, said) => {
  const reply = readReply({ status: 200, text });
  expect(reply.isUsable ? reply.text : undefined).toBe(said);
});

it('reads the words for nothing as nothing, where they are all there is', () => {
  const device = { sim2: 'undefined', provider: 'null', comment: 'null and void' };
  const read = { sim2: '', provider: '', comment: 'null and void' };
  for (const text of [JSON.stringify([device]), JSON.stringify(JSON.stringify([device]))])
    expect(readReply({ status: 200, text })).toMatchObject({ value: [read] });
});

it('writes addresses in one way, and shows credential and passwords to the own servers only', () => {
  Object.assign(environment.serverUrl, { web: 'https://fleet.example/api' });
  const requests = [
    post(`/login${pathSegments('a/b', 7)}`, { a: 1 }, { from: 'a&b', none: null, empty: undefined }),
    get('https://fleet.example/apis/x'),
    remove('/user/7', { password: 'secret' }),
  ];
  for (const request of requests) server.loadText(request).subscribe();
  const sent = http.match(() => true);
  expect(sent[0].request.urlWithParams).toBe('https://fleet.example/api/login/a%2Fb/7?from=a%26b&none&empty=');
  expect(sent.map(({ request }) => request.headers.has('Authorization'))).toEqual([true, false, false]);
  sent[2].flush('', { status: 500, statusText: 'Error' });
  expect(console.error).toHaveBeenLastCalledWith('DELETE /api/user/7 500');
  environment.serverUrl.web = '';
  expect(get('//sensorise/bills').url).toBe(`${location.origin}//sensorise/bills`);
});

it('the end of a session stops waiting callers, but cancels no request', async () => {
  const [sent, left, later] = ['/sent', '/left', '/later'].map(path => server.loadText(get(path)));
  const answer = firstValueFrom(sent);
  left.subscribe().unsubscribe();
  TestBed.inject(Session).clear();
  await expect(answer).rejects.toThrow(SessionEndedError);
  await expect(firstValueFrom(later)).rejects.toThrow(SessionEndedError);
  expect(http.match(() => true).map(({ request, cancelled }) => [request.url, cancelled])).toEqual([
    [expect.stringContaining('/sent'), false],
    [expect.stringContaining('/left'), true],
  ]);
});
