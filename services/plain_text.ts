/** For searches: finds "Été" for "ete". */
export const plain_text = (text: string) => text.normalize('NFD').replace(/\p{M}/gu, '').toLowerCase();
