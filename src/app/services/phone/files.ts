import { Capacitor } from '@capacitor/core';

const filesystem = () => import('@capacitor/filesystem');

/** Hands a file to the browser, which keeps it among its downloads. */
export function download(content: Blob, name: string) {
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
  const data = Capacitor.isNativePlatform() ? await base64(content) : content;
  const { uri } = await Filesystem.writeFile({ path: name, data, directory: Directory.Documents, recursive: true });
  return uri;
}

/** Shows a saved file in the phone's app for its type; a browser downloads it. */
export async function openDocument(address: string, contentType?: string) {
  if (Capacitor.isNativePlatform()) {
    const { FileOpener } = await import('@capacitor-community/file-opener');
    return FileOpener.open({ filePath: address, contentType });
  }
  const { data } = await (await filesystem()).Filesystem.readFile({ path: address });
  download(data as Blob, address.slice(address.lastIndexOf('/') + 1));
}

function base64(content: Blob) {
  return new Promise<string>((resolve, reject) => {
    const reader = new FileReader();
    reader.onload = () => resolve((reader.result as string).replace(/^.*,/, ''));
    reader.onerror = () => reject(reader.error);
    reader.readAsDataURL(content);
  });
}
