import noImage from '@app/services/export/pictures/no-image.png';

/**
 * The body of a request that brings documents: its file parts in the order given, and last the record as JSON. Where a
 * form has no document, the servers expect a placeholder; an empty list of files stands for none at all.
 */
export function documentBody(
  documents: Record<string, File | readonly File[] | undefined>,
  record: object | string,
  part = 'data',
) {
  const body = new FormData();
  for (const [name, document] of Object.entries(documents)) {
    for (const file of [document ?? placeholder()].flat()) body.append(name, file);
  }
  body.append(part, typeof record === 'string' ? record : JSON.stringify(record));
  return body;
}

function placeholder() {
  const bytes = Uint8Array.from(atob(noImage.split(',')[1]), letter => letter.charCodeAt(0));
  return new File([bytes], 'File name', { type: 'image/png' });
}
