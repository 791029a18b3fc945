/*
 * Checks that `escape_text` escapes markup and line breaks, keeps other letters and drops
 * unwritable characters.
 */
import { expect, test } from 'vitest';
import { escape_text } from './xml_text.ts';

test('a text is written as XML without what XML has no way to write', () => {
  expect(escape_text(`<b>"&'</b>\n小猫 🦋`)).toBe('&lt;b&gt;&quot;&amp;&apos;&lt;/b&gt;&#10;小猫 🦋');
  expect(escape_text('\u0001one\u000c two\uffff\ud83e')).toBe('one two');
});
