import { Capacitor } from '@capacitor/core';

const loadFilesystem = () => import('@capacitor/filesystem');

function download(content: Blob, name: string) {
  const link = document.createElement('a');
  link.href = URL.createObjectURL(content);
  link.download = name;
  link.click();
  // Don't revoke the URL straight away, because some browsers only start reading it after the click event.
  setTimeout(() => URL.revokeObjectURL(link.href), 60_000);
}

/**
 * Saves a file in the phone's documents folder and returns its URL. In a browser, the filesystem plugin simulates this
 * folder.
 */
export async function saveDocument(content: Blob, name: string) {
  const { Directory, Filesystem } = await loadFilesystem();
  const data = Capacitor.isNativePlatform() ? await toBase64(content) : content;
  const { uri } = await Filesystem.writeFile({ path: name, data, directory: Directory.Documents, recursive: true });
  return uri;
}

/** Opens a saved file in the phone's default app for its type. In a browser, downloads the file instead. */
export async function openDocument(url: string) {
  const name = url.slice(url.lastIndexOf('/') + 1);
  try {
    if (Capacitor.isNativePlatform()) {
      const { FileOpener } = await import('@capacitor-community/file-opener');
      await FileOpener.open({ filePath: url, contentType: getMimetype(name) });
    } else {
      const { Filesystem } = await loadFilesystem();
      const { data } = await Filesystem.readFile({ path: url });
      download(data as Blob, name);
    }
  } catch (error) {
    console.error(error);
  }
}

/** Saves a file in the phone's documents folder and opens it. In a browser, downloads the file instead. */
export async function saveAndOpen(content: Blob, name: string) {
  if (Capacitor.isNativePlatform()) await openDocument(await saveDocument(content, name));
  else download(content, name);
}

const mimeTypes = { pdf: 'application/pdf', png: 'image/png', mp4: 'video/mp4' };

export const getMimetype = (name: string) =>
  Object.entries(mimeTypes).find(([extension]) => name.includes(extension))?.[1];

/** Encodes a file as plain base64, without the prefix of a data URL. */
const toBase64 = async (content: Blob) => (await convertBlobToBase64(content)).replace(/^.*,/, '');

/** Reads a file as a data URL. */
export function convertBlobToBase64(content: Blob) {
  return new Promise<string>((resolve, reject) => {
    const reader = new FileReader();
    reader.onload = () => resolve(reader.result as string);
    reader.onerror = () => reject(reader.error);
    reader.readAsDataURL(content);
  });
}
