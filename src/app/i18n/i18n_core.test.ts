import { beforeEach, expect, test, vi } from 'vitest';
import type { LanguagePack } from '#locales/language_pack.ts';

const stored = new Map<string, string>();
vi.stubGlobal('localStorage', {
  getItem: (key: string) => stored.get(key) ?? null,
  setItem: (key: string, text: string) => stored.set(key, text),
});

type Core = typeof import('./i18n_core.ts');
let core: Core;
beforeEach(async () => {
  stored.clear();
  vi.resetModules();
  core = await import('./i18n_core.ts');
});

test.each([
  [undefined, 'zh', 'zh', 'zh'],
  ['tw', 'tw', 'zh-Hant', 'tw'],
  ['en', 'en', 'en', 'en'],
  ['fr', 'fr', 'fr', 'fr'],
  ['xx', 'xx', 'zh', 'zh'],
])('with "%s" remembered the editor starts in %s', async (remembered, code, locale, pack) => {
  if (remembered) stored.set('language', remembered);
  const on_ready = vi.fn();
  await core.init_language(on_ready);
  expect(stored.get('language')).toBe(code);
  expect(on_ready.mock.lastCall?.[0]).toBe(locale);
  expect(on_ready.mock.lastCall?.[1].language).toBe(pack);
});

test('a switch changes all tables but the block texts of the start', async () => {
  await core.init_language(() => {});
  core.set_language_code('en');
  expect(core.get_language()).toBe('zh');
  await core.load_language_pack();
  expect(core.get_intl_messages().blockly_language.START_ON_CLICK).toMatch(/start/i);
  expect(core.get_blockly_messages().START_ON_CLICK).not.toMatch(/start/i);
  expect(core.get_domain_messages(core.MessageDomain.DefaultFunction)).toMatchObject({ lang: 'en' });
});

test('of two switches at once the later one holds', async () => {
  core.set_language_code('fr');
  const first = core.load_language_pack();
  core.set_language_code('en');
  await Promise.all([first, core.load_language_pack()]);
  expect(core.get_language()).toBe('en');
  expect(stored.get('language')).toBe('en');
});

test('a language that cannot be loaded leaves the old one, and works when it is chosen again', async () => {
  await core.init_language(() => {});
  vi.doMock('#locales/fr_FR.ts', () => {
    throw new Error('offline');
  });
  core.set_language_code('fr');
  await expect(core.load_language_pack()).rejects.toThrow();
  expect([core.get_language(), stored.get('language')]).toEqual(['zh', 'zh']);
  vi.doUnmock('#locales/fr_FR.ts');
  core.set_language_code('fr');
  await core.load_language_pack();
  expect(core.get_language()).toBe('fr');
});

test('an id in two merged sections is refused', () => {
  const sections = [{ a: 'x' }, { b: 'y', a: 'z' }] as unknown as LanguagePack['tavlon'][];
  expect(() => core.merge_sections(...sections)).toThrow('a is already defined! please change name in your i18n.');
});
