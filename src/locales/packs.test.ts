import { createIntl } from 'react-intl';
import { expect, test } from 'vitest';
import catalogue from './catalogue.json';
import { en_US } from './en_US.ts';
import { fr_FR } from './fr_FR.ts';
import type { BlockMessages, LanguagePack, Messages } from './language_pack.ts';
import { zh_CN } from './zh_CN.ts';
import { zh_TW } from './zh_TW.ts';

const packs: [string, LanguagePack][] = [
  ['zh-CN', zh_CN],
  ['zh-Hant', zh_TW],
  ['en', en_US],
  ['fr', fr_FR],
];

/** A section of the catalogue as one flat table; a table inside it is written with a dot. */
function section_texts(pack: LanguagePack, section: string): Messages {
  const [name, part] = section.split('.') as [keyof LanguagePack, 'blockly' | 'tavlon' | undefined];
  const table = (part ? pack.default_blocks[part] : pack[name]) as BlockMessages;
  return Object.fromEntries(
    Object.entries(table).flatMap(([id, text]) =>
      typeof text === 'string' ? [[id, text]] : Object.entries(text).map(([key, word]) => [`${id}.${key}`, word]),
    ),
  );
}

function texts_of(pack: LanguagePack, sections: string[]) {
  return sections.flatMap((section) => Object.entries(section_texts(pack, section)));
}

const pattern_sections = ['tavlon', 'runtime_error', 'default_blocks.tavlon', 'ai_lab'];
const block_sections = ['blockly', 'default_blocks.blockly', 'hardware'];

/** The named values of a pattern; the words of a plural's exact cases also stand in braces. */
function value_names(text: string) {
  const names = text.replace(/=\d+ \{[^{}]*\}/g, '').matchAll(/\{(\w+)/g);
  return [...new Set(Array.from(names, ([, name]) => name as string))].sort();
}

function slots(text: string) {
  return Array.from(text.matchAll(/%(\d+)/g), ([, slot]) => Number(slot)).sort((a, b) => a - b);
}

test.each(packs)('the %s pack holds the texts of the catalogue', (_, pack) => {
  for (const [section, ids] of Object.entries(catalogue)) {
    expect(Object.keys(section_texts(pack, section)).sort(), section).toEqual([...ids].sort());
  }
});

test.each(packs)('the %s block texts have the slots 1 to n, each once and as many as in Chinese', (_, pack) => {
  const chinese = Object.fromEntries(texts_of(zh_CN, block_sections));
  for (const [id, text] of texts_of(pack, block_sections)) {
    expect(slots(text), `${id}: ${text}`).toEqual(slots(chinese[id] as string).map((_slot, index) => index + 1));
  }
});

// Callers of these give more values than the Chinese text uses.
const own_values: Record<string, string[]> = {
  'en cloud_manager/quantity': ['space'],
  ...Object.fromEntries(
    ['year', 'years', 'month', 'months', 'day', 'days', 'hour', 'hours', 'minute', 'minutes'].map((unit) => [
      `fr manage_project/${unit}_ago`,
      ['num'],
    ]),
  ),
};

test.each(packs)('the %s patterns can be filled, with the same values as in Chinese', (locale, pack) => {
  const chinese = Object.fromEntries(texts_of(zh_CN, pattern_sections));
  const texts = texts_of(pack, pattern_sections);
  const intl = createIntl({
    locale,
    messages: Object.fromEntries(texts),
    fallbackOnEmptyString: false,
    onError: (error) => {
      throw error;
    },
  });
  for (const [id, text] of texts) {
    const names = value_names(text);
    expect(names, `${id}: ${text}`).toEqual(own_values[`${locale} ${id}`] ?? value_names(chinese[id] as string));
    const filled = intl.formatMessage({ id }, Object.fromEntries(names.map((name) => [name, 2])), {
      requiresOtherClause: false,
      ignoreTag: true,
    });
    expect(filled, id).not.toMatch(/[{}]/);
  }
});
