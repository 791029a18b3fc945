import { page_storage } from '#app/utils/page_storage.ts';
import type { BlockMessages, LanguagePack, Messages } from '#locales/language_pack.ts';
import { added_texts_in } from './added_texts.ts';

export const language_codes = ['zh', 'tw', 'en', 'fr'];

/** Positions in `language_codes`. */
export const Language = { Simplified_Chinese: 0, Traditional_Chinese: 1, English: 2, French: 3 } as const;

const display_names = ['简体中文', '繁体中文', '英文', '法文'];

/** The sections of a pack that are handed whole to the part that keeps its own texts. */
export const MessageDomain = {
  Audio: 0,
  Theatre: 1,
  Painter2: 2,
  MidiPainter: 3,
  AILab: 4,
  VelmoraAI: 5,
  CloudVariables: 6,
  DefaultFunction: 7,
} as const;
export type MessageDomain = (typeof MessageDomain)[keyof typeof MessageDomain];

const domain_sections = [
  'audio',
  'theatre',
  'painter2',
  'midi_painter',
  'ai_lab',
  'velmora_ai',
  'cloud_variables',
  'default_functions',
] as const;

/** What a part with texts of its own is given. */
export type DomainMessages = { lang: string; messages: Messages };

export type LanguageBundle = {
  /** The language's name for formatters. */
  intl_lang_name: string;
  tavlon_language: Messages;
  blockly_language: BlockMessages;
};

const STORAGE_KEY = 'language';

let wanted_code = '';
let current: { code: string; pack: LanguagePack; bundle: LanguageBundle } | undefined;
let start_blockly_messages: BlockMessages = {};

async function fetch_pack(code: string): Promise<LanguagePack> {
  if (code === 'tw') return (await import('#locales/zh_TW.ts')).zh_TW;
  if (code === 'en') return (await import('#locales/en_US.ts')).en_US;
  if (code === 'fr') return (await import('#locales/fr_FR.ts')).fr_FR;
  return (await import('#locales/zh_CN.ts')).zh_CN;
}

/** One table of several sections, none of which may repeat an id of another. */
export function merge_sections<T>(...sections: Record<string, T>[]): Record<string, T> {
  const merged: Record<string, T> = {};
  for (const section of sections) {
    const doubled = Object.keys(section).find((id) => Object.hasOwn(merged, id));
    if (doubled) throw new Error(`${doubled} is already defined! please change name in your i18n.`);
    Object.assign(merged, section);
  }
  return merged;
}

function formatter_locale(code: string) {
  if (code === 'tw') return 'zh-Hant';
  return language_codes.includes(code) ? code : 'zh';
}

function make_bundle(code: string, pack: LanguagePack): LanguageBundle {
  const added = added_texts_in(code);
  return {
    intl_lang_name: formatter_locale(code),
    tavlon_language: merge_sections(pack.tavlon, pack.runtime_error, added),
    blockly_language: merge_sections<string | Messages>(
      pack.blockly,
      pack.default_blocks.blockly,
      pack.hardware,
      added,
    ),
  };
}

/** Chooses the language that `load_language_pack` brings; until then the old one stays. */
export function set_language_code(code: string) {
  wanted_code = code;
}

/** The language that the editor shows; empty before the first one has loaded. */
export function get_language() {
  return current?.code ?? '';
}

/** The same for browsers and servers; nothing before the first one has loaded. */
export const get_language_tag = () => current?.bundle.intl_lang_name;

/** Names in a row, separated as the language does it. `Intl.ListFormat` would put an "and" before the last. */
export const list_names = (names: string[]) => names.join(get_language_tag()?.startsWith('zh') ? '、' : ', ');

export const get_language_index = () => language_codes.indexOf(get_language());

export const get_language_display_name = (language: number) => display_names[language] ?? '';

/** Loads and remembers the chosen language. A language that cannot be loaded leaves everything as it was. */
export async function load_language_pack() {
  const code = wanted_code;
  try {
    const pack = await fetch_pack(code);
    const bundle = make_bundle(code, pack);
    if (code !== wanted_code) return; // another language has been chosen meanwhile
    current = { code, pack, bundle };
    page_storage.set(STORAGE_KEY, code);
  } catch (error) {
    if (code === wanted_code) wanted_code = get_language();
    throw error;
  }
}

const remembered_code = () => page_storage.get(STORAGE_KEY) || 'zh';

/** Lets the browser fetch the texts that `init_language` will ask for. */
export const prefetch_language = () => void fetch_pack(remembered_code()).catch(() => {});

/** Loads the remembered language, else Simplified Chinese. */
export async function init_language(on_ready: (intl_lang_name: string, tavlon_language: Messages) => void) {
  set_language_code(remembered_code());
  await load_language_pack();
  const bundle = get_intl_messages();
  start_blockly_messages = bundle.blockly_language;
  on_ready(bundle.intl_lang_name, bundle.tavlon_language);
}

export function get_intl_messages(): LanguageBundle {
  if (!current) throw new Error('No language is loaded yet.');
  return current.bundle;
}

/** The block texts of the language that the editor started with. */
export const get_blockly_messages = () => start_blockly_messages;

export function get_domain_messages(domain: MessageDomain): DomainMessages {
  const section = domain_sections[domain];
  return { lang: get_language(), messages: (section && current?.pack[section]) ?? {} };
}
