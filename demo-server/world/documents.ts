import type { World } from '../world.ts';

/** A document keeps its place until another one takes it; the placeholder takes none. */
export function storeDocument(world: World, file: File, former: string | null = null) {
  if (file.name === 'File name') return former;
  const address = `/files/documents/${world.documents.size + 1}`;
  world.documents.set(address, file);
  return address;
}

export const documentUrl = (document: string | null, { host }: Record<string, string>) =>
  document && `http://${host}${document}`;
