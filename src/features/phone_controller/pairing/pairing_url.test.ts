import { expect, test } from 'vitest';
import { pairing_url } from './pairing_url.ts';

test.each([
  ['My Home #2', 'My Home #2'],
  ['客厅', '客厅'],
  ['a&b?c', 'a%$@*b%@$*c'],
])('a scanner takes the address for a link though the network is called "%s"', (wifi, named) => {
  const url = pairing_url({ ip: '192.0.2.1', port: '11222', wifi }, 0);
  expect(url).toMatch(/^[!-~]+$/);
  expect(new URL(url).searchParams.get('wifi')).toBe(named);
});
