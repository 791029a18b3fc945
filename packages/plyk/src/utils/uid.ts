const LETTERS = 'ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789';
const LENGTH = 20;

/** Asked for in bulk: each single request for random bytes takes longer than the block it is for. */
const bytes = new Uint8Array(4096);
let used = bytes.length;

/** A new block id: 20 letters and digits. Old files are searched for ids by this form. */
export function gen_uid(): string {
  let id = '';
  while (id.length < LENGTH) {
    if (used === bytes.length) {
      crypto.getRandomValues(bytes);
      used = 0;
    }
    const byte = bytes[used] ?? 0;
    used += 1;
    // Bytes that would favour the first letters are thrown away.
    if (byte < 248) id += LETTERS[byte % LETTERS.length];
  }
  return id;
}
