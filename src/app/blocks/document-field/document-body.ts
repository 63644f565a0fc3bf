import noImage from '@app/services/export/pictures/no-image.png';

/**
 * Builds the body of a request with documents: the files in the given order, then the record as JSON in the part
 * `recordPart`. The servers expect a placeholder for each missing document. An empty array adds no part at all.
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
