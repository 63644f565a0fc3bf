/** Some servers send their JSON as plain text. The demo server does the same with every string, see `Handler`. */
export const toJsonText = (response: object) => JSON.stringify(response);
