import type { World } from '../world.ts';

/** The app sends a placeholder file with this name if the user hasn't chosen a document. */
export const noDocumentName = 'File name';

/** Stores an uploaded document and returns its path. If the user hasn't chosen a new one, returns the previous path. */
export function storeDocument(world: World, file: File, previousPath: string | null = null) {
  if (file.name === noDocumentName) return previousPath;
  const path = `/files/documents/${world.documents.size + 1}`;
  world.documents.set(path, file);
  return path;
}

/** Returns a document's full URL, or `null` if there's no document. */
export const buildDocumentUrl = (path: string | null, { host }: Record<string, string>) =>
  path && `http://${host}${path}`;
