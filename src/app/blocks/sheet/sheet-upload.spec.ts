import { TestBed } from '@angular/core/testing';
import { Dialogs } from '@app/services/dialogs';
import { beforeEach, expect, it, vi } from 'vitest';
import { readInBackground } from './read-in-background';
import { SheetUpload, sheetUpload } from './sheet-upload';

vi.mock('./read-in-background');

const file = (name: string) => new File([], name);
const devices = (...imeis: string[]) => imeis.map(imei => ({ imei }));

const read = (...imeis: string[]) => ({ records: devices(...imeis), rows: [], hidden: 0 });

let upload: SheetUpload<{ imei: string }>;
const send = vi.fn(async (_: { imei: string }[]) => true);
const said: string[] = [];

beforeEach(() => {
  said.length = 0;
  send.mockClear();
  const common = { showConfirm: async (text: string) => void said.push(text) };
  TestBed.configureTestingModule({ providers: [{ provide: Dialogs, useValue: common }] });
  upload = TestBed.runInInjectionContext(() => sheetUpload({ columns: { imei: 'required' }, keys: ['imei'] }, send));
});

it('sends the records once, and keeps them when the server refuses', async () => {
  vi.mocked(readInBackground).mockResolvedValue(read('1', '2'));
  await upload.choose(file('devices.xlsx'));

  send.mockResolvedValueOnce(false);
  await upload.send!();
  await upload.send!();
  await upload.send!();

  expect(send.mock.calls).toEqual([[devices('1', '2')], [devices('1', '2')]]);
  expect(said).toEqual(["Check your excell file,don't enter blank spaces"]);
});

it('sends nothing after a refused file', async () => {
  vi.mocked(readInBackground).mockResolvedValue(read('1'));
  await upload.choose(file('devices.xlsx'));
  await upload.choose(file('devices.XLSX'));
  await upload.send!();

  expect(said).toEqual(['Please insert only excel file (.xlsx)', 'Please insert valid excel file (.xlsx)']);
  expect(send).not.toHaveBeenCalled();
});

it('lets a newer file win over one still being read', async () => {
  let endOlder = (_: ReturnType<typeof read>) => {};
  const older = new Promise<ReturnType<typeof read>>(resolve => (endOlder = resolve));
  vi.mocked(readInBackground).mockReturnValueOnce(older).mockResolvedValueOnce(read('new'));
  const first = upload.choose(file('old.xlsx'));
  await upload.choose(file('new.xlsx'));
  endOlder(read('old'));
  await first;

  expect(upload.records()).toEqual(devices('new'));
});

it('lets a form wait until its file is read', async () => {
  let end = (_: ReturnType<typeof read>) => {};
  vi.mocked(readInBackground).mockReturnValueOnce(new Promise(resolve => (end = resolve)));
  void upload.choose(file('devices.xlsx'));
  const missing = upload.validate();
  end(read('1'));

  expect(await missing).toBe('');
  expect(upload.records()).toEqual(devices('1'));
});
