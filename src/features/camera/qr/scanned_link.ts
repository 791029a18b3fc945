/** Such as "example.com/a". */
const WITHOUT_SCHEME = /^([a-z\d-]+\.)+[a-z]{2,}(:\d+)?([/?#]\S*)?$/i;

/** The web page that a scanned text names, if it does. Whoever printed the code chose the text. */
export function scanned_link(text: string) {
  const url = WITHOUT_SCHEME.test(text) ? `https://${text}` : text;
  return /^https?:\/\/\S+$/i.test(url) && URL.canParse(url) ? new URL(url).href : undefined;
}
