export async function createPdf(_: object) {}
