/**
 * Runs one request on the browser's database, which holds values that are too large for the local storage. Resolves
 * when the transaction is complete, so written values are saved then.
 */
export async function inDatabase<T>(mode: IDBTransactionMode, sendRequest: (store: IDBObjectStore) => IDBRequest<T>) {
  const openRequest = indexedDB.open('app', 1);
  openRequest.onupgradeneeded = () => openRequest.result.createObjectStore('values');
  const database = await new Promise<IDBDatabase>((resolve, reject) => {
    openRequest.onsuccess = () => resolve(openRequest.result);
    openRequest.onerror = () => reject(openRequest.error);
  });
  try {
    return await new Promise<T>((resolve, reject) => {
      const transaction = database.transaction('values', mode);
      const request = sendRequest(transaction.objectStore('values'));
      transaction.oncomplete = () => resolve(request.result);
      transaction.onabort = () => reject(transaction.error);
    });
  } finally {
    database.close();
  }
}
