/*
 * Checks which scanned texts become links: bare host names gain https, web addresses are
 * normalised, and other schemes, sentences, numbers and plain words give undefined.
 */
import { expect, test } from 'vitest';
import { scanned_link } from './scanned_link.ts';

test.each([
  ['example.com/a', 'https://example.com/a'],
  ['HTTP://example.com:81/?next=https://x', 'http://example.com:81/?next=https://x'],
  ['javascript:alert(1)//http://x', undefined],
  ['file:///etc/passwd', undefined],
  ['see https://example.com', undefined],
  ['3.14', undefined],
  ['hello', undefined],
])('the text %s links to %s', (text, link) => {
  expect(scanned_link(text)).toBe(link);
});
