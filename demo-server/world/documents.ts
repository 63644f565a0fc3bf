import type { World } from '../world.ts';

/**
 * Stores an uploaded document and returns its path. If no new document was chosen, the app sends a placeholder with the
 * name "File name", and the former document remains.
 */
export function storeDocument(world: World, file: File, formerPath: string | null = null) {
  if (file.name === 'File name') return formerPath;
  const path = `/files/documents/${world.documents.size + 1}`;
  world.documents.set(path, file);
  return path;
}

/** Returns the full URL of a document, which screens need for a link. */
export const buildDocumentUrl = (path: string | null, { host }: Record<string, string>) =>
  path && `http://${host}${path}`;
