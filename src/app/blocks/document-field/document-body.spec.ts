import { expect, it, vi } from 'vitest';
import { buildDocumentBody } from './document-body';

vi.mock('@app/services/export/pictures/no-image.png', () => ({ default: `data:image/png;base64,${btoa('picture')}` }));

const readParts = (body: FormData) =>
  Promise.all(
    [...body].map(async ([name, part]) =>
      typeof part === 'string' ? [name, part] : [name, part.name, part.type, await part.text()],
    ),
  );

it('an upload contains the documents in order, a placeholder for a missing one, and the record last', async () => {
  const scan = new File(['scan'], 'scan.pdf', { type: 'application/pdf' });
  const body = buildDocumentBody({ vehicle: scan, camera: undefined, others: [scan, scan], none: [] }, { id: '' });

  expect(await readParts(body)).toEqual([
    ['vehicle', 'scan.pdf', 'application/pdf', 'scan'],
    ['camera', 'File name', 'image/png', 'picture'],
    ['others', 'scan.pdf', 'application/pdf', 'scan'],
    ['others', 'scan.pdf', 'application/pdf', 'scan'],
    ['data', '{"id":""}'],
  ]);
});
