import { randomBytes, scrypt, timingSafeEqual } from 'node:crypto';

const COST = { N: 2 ** 15, r: 8, p: 3, maxmem: 2 ** 26 };

const stretch = (password: string, salt: string) =>
  new Promise<Buffer>((resolve, reject) => {
    scrypt(password, salt, 32, COST, (error, key) => (error ? reject(error) : resolve(key)));
  });

/** Gives "salt:key". */
export async function hash_password(password: string) {
  const salt = randomBytes(16).toString('hex');
  return `${salt}:${(await stretch(password, salt)).toString('hex')}`;
}

export async function is_password(password: string, hash: string) {
  const [salt = '', key] = hash.split(':');
  return key !== undefined && timingSafeEqual(await stretch(password, salt), Buffer.from(key, 'hex'));
}
