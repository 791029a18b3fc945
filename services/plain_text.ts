/** For searches: finds "Été" for "ete", and the wide letters of Chinese keyboards for the usual ones. */
export const plain_text = (text: string) => text.normalize('NFKD').replace(/\p{M}/gu, '').toLowerCase();
