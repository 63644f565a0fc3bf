import type { World } from '../world.ts';

/** Name of the empty file that the app sends if the user has not chosen a document. */
export const noDocumentName = 'File name';

/** Stores an uploaded document and returns its path. If the user has not chosen a new one, the previous one remains. */
export function storeDocument(world: World, file: File, previousPath: string | null = null) {
  if (file.name === noDocumentName) return previousPath;
  const path = `/files/documents/${world.documents.size + 1}`;
  world.documents.set(path, file);
  return path;
}

/** Returns the full URL of a document for a link, or `null` if there is no document. */
export const buildDocumentUrl = (path: string | null, { host }: Record<string, string>) =>
  path && `http://${host}${path}`;
