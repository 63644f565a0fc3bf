import { Capacitor } from '@capacitor/core';

const filesystem = () => import('@capacitor/filesystem');

/** Hands a file to the browser, which keeps it among its downloads. */
function download(content: Blob, name: string) {
  const link = document.createElement('a');
  link.href = URL.createObjectURL(content);
  link.download = name;
  link.click();
  // Some browsers begin to read only after the click has ended.
  setTimeout(() => URL.revokeObjectURL(link.href), 60_000);
}

/** Writes into the documents folder and delivers the file's address. A browser keeps it in a store of its own. */
export async function saveDocument(content: Blob, name: string) {
  const { Directory, Filesystem } = await filesystem();
  const data = Capacitor.isNativePlatform() ? (await convertBlobToBase64(content)).replace(/^.*,/, '') : content;
  const { uri } = await Filesystem.writeFile({ path: name, data, directory: Directory.Documents, recursive: true });
  return uri;
}

/** Shows a saved file in the phone's app for its type; a browser downloads it. */
export async function openDocument(address: string) {
  const name = address.slice(address.lastIndexOf('/') + 1);
  try {
    if (Capacitor.isNativePlatform()) {
      const { FileOpener } = await import('@capacitor-community/file-opener');
      await FileOpener.open({ filePath: address, contentType: getMimetype(name) });
    } else {
      const { data } = await (await filesystem()).Filesystem.readFile({ path: address });
      download(data as Blob, name);
    }
  } catch (error) {
    console.error(error);
  }
}

/** Puts a new file where the user finds it: on a phone among the documents, and open; in a browser a download. */
export async function saveAndOpen(content: Blob, name: string) {
  if (Capacitor.isNativePlatform()) await openDocument(await saveDocument(content, name));
  else download(content, name);
}

const types = { pdf: 'application/pdf', png: 'image/png', mp4: 'video/mp4' };

export const getMimetype = (name: string) => Object.entries(types).find(([word]) => name.includes(word))?.[1];

/** Reads a file as a data address. */
export function convertBlobToBase64(content: Blob) {
  return new Promise<string>((resolve, reject) => {
    const reader = new FileReader();
    reader.onload = () => resolve(reader.result as string);
    reader.onerror = () => reject(reader.error);
    reader.readAsDataURL(content);
  });
}
