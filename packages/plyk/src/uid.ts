const LETTERS = 'ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789';
const LENGTH = 20;

/** A new block id: 20 letters and digits. Old files are searched for ids by this form. */
export function gen_uid(): string {
  let id = '';
  for (const byte of crypto.getRandomValues(new Uint8Array(LENGTH * 2))) {
    // Bytes that would favour the first letters are thrown away.
    if (byte < 248) {
      id += LETTERS[byte % LETTERS.length];
      if (id.length === LENGTH) {
        return id;
      }
    }
  }
  return gen_uid();
}
