/**
 * Finds "Répéter" for "repeter", ’ for the keyboard's ', and "CAT2" for the wide letters of Chinese keyboards. Each sign
 * keeps its place in the text.
 */
export const plain_letters = (text: string) =>
  text
    .replace(/[！-～]/g, (sign) => sign.normalize('NFKC'))
    .replace(/\p{Script=Latin}/gu, (letter) => letter.normalize('NFD').charAt(0))
    .replaceAll('’', "'");
