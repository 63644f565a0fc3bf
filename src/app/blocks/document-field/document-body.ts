import noImage from '@app/services/export/pictures/no-image.png';

/**
 * Builds the form data for an upload: the documents in the given order, then the record as `recordPart`. Servers expect
 * a placeholder image for each missing document, so `undefined` adds one. An empty array adds nothing.
 */
export function buildDocumentBody(
  documents: Record<string, File | readonly File[] | undefined>,
  record: object | string,
  recordPart = 'data',
) {
  const body = new FormData();
  for (const [name, fileOrFiles] of Object.entries(documents)) {
    const files = [fileOrFiles ?? createPlaceholder()].flat();
    for (const file of files) body.append(name, file);
  }
  body.append(recordPart, typeof record === 'string' ? record : JSON.stringify(record));
  return body;
}

function createPlaceholder() {
  const bytes = Uint8Array.from(atob(noImage.split(',')[1]), character => character.charCodeAt(0));
  return new File([bytes], 'File name', { type: 'image/png' });
}
