/** Finds "Répéter" for "repeter", and ’ for the keyboard's '. Each sign keeps its place in the text. */
export const plain_letters = (text: string) =>
  text.replace(/\p{Script=Latin}/gu, (letter) => letter.normalize('NFD').charAt(0)).replaceAll('’', "'");
