import { TestBed } from '@angular/core/testing';
import { Dialogs } from '@app/services/dialogs';
import { beforeEach, expect, it, vi } from 'vitest';
import { readInBackground, SheetContent } from './read-in-background';
import { SheetUpload, sheetUpload } from './sheet-upload';

vi.mock('./read-in-background');

interface Device {
  imei: string;
}

const createFile = (name: string) => new File([], name);
const createDevices = (...imeis: string[]): Device[] => imeis.map(imei => ({ imei }));
const createContent = (...imeis: string[]): SheetContent<Device> => ({
  records: createDevices(...imeis),
  rowNumbers: [],
  hiddenRowCount: 0,
});

let upload: SheetUpload<Device>;
const send = vi.fn(async (_: Device[]) => true);
const messages: string[] = [];

beforeEach(() => {
  messages.length = 0;
  send.mockClear();
  const dialogs = { showAlert: async (text: string) => void messages.push(text) };
  TestBed.configureTestingModule({ providers: [{ provide: Dialogs, useValue: dialogs }] });
  upload = TestBed.runInInjectionContext(() =>
    sheetUpload({ columns: { imei: 'required' }, keepsWrongFile: true }, send),
  );
});

it('a spreadsheet is kept after a refusal, and removed after a success', async () => {
  vi.mocked(readInBackground).mockResolvedValue(createContent('1', '2'));
  await upload.choose(createFile('devices.xlsx'));

  send.mockResolvedValueOnce(false);
  await upload.send!();
  await upload.send!();
  await upload.send!();

  expect(send.mock.calls).toEqual([[createDevices('1', '2')], [createDevices('1', '2')]]);
  expect(messages).toEqual(["Check your excell file,don't enter blank spaces"]);
});

it('a file of another type is refused, and replaces a valid one', async () => {
  vi.mocked(readInBackground).mockResolvedValue(createContent('1'));
  await upload.choose(createFile('devices.xlsx'));
  await upload.choose(createFile('devices.XLSX'));
  await upload.send!();

  expect(messages).toEqual(['Please insert only excel file (.xlsx)', 'Please insert valid excel file (.xlsx)']);
  expect(send).not.toHaveBeenCalled();
});

it('a newer file replaces one that is still being read', async () => {
  let finishOldFile = (_: SheetContent<Device>) => {};
  const oldContent = new Promise<SheetContent<Device>>(resolve => (finishOldFile = resolve));
  vi.mocked(readInBackground).mockReturnValueOnce(oldContent).mockResolvedValueOnce(createContent('new'));
  const oldFileChosen = upload.choose(createFile('old.xlsx'));
  await upload.choose(createFile('new.xlsx'));
  finishOldFile(createContent('old'));
  await oldFileChosen;

  expect(upload.records()).toEqual(createDevices('new'));
});

it('a form with a spreadsheet is validated only after the file was read', async () => {
  let finishReading = (_: SheetContent<Device>) => {};
  vi.mocked(readInBackground).mockReturnValueOnce(new Promise(resolve => (finishReading = resolve)));
  void upload.choose(createFile('devices.xlsx'));
  const problem = upload.validate();
  finishReading(createContent('1'));

  expect(await problem).toBe('');
  expect(upload.records()).toEqual(createDevices('1'));
});
