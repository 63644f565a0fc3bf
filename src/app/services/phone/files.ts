import { Capacitor } from '@capacitor/core';

const loadFilesystem = () => import('@capacitor/filesystem');

function download(content: Blob, name: string) {
  const link = document.createElement('a');
  link.href = URL.createObjectURL(content);
  link.download = name;
  link.click();
  // Release the URL later, because some browsers start to read it only after the click event.
  setTimeout(() => URL.revokeObjectURL(link.href), 60_000);
}

/** Saves a file in the documents folder and returns its URL. In a browser, the folder is simulated. */
export async function saveDocument(content: Blob, name: string) {
  const { Directory, Filesystem } = await loadFilesystem();
  const data = Capacitor.isNativePlatform() ? await toBase64(content) : content;
  const { uri } = await Filesystem.writeFile({ path: name, data, directory: Directory.Documents, recursive: true });
  return uri;
}

/** Opens a saved file in the phone's app for its type. A browser downloads the file. */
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

/** Saves a new file in the phone's documents and opens it. A browser downloads the file. */
export async function saveAndOpen(content: Blob, name: string) {
  if (Capacitor.isNativePlatform()) await openDocument(await saveDocument(content, name));
  else download(content, name);
}

const mimeTypes = { pdf: 'application/pdf', png: 'image/png', mp4: 'video/mp4' };

export const getMimetype = (name: string) =>
  Object.entries(mimeTypes).find(([extension]) => name.includes(extension))?.[1];

/** Returns a file as base64 text, which is the part of its data URL after the comma. */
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
