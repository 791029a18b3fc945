/** Where the samples' files lie, and the two lists that name them. */
import { mkdirSync, writeFileSync } from 'node:fs';
import { translator } from '../builder/translate.ts';
import { LANGUAGES, type Language } from '../source/work.ts';
import type { Sample } from './sample.ts';
import { samples } from './samples.ts';

const FOLDER = 'offline/tpx4_demo';
/**
 * Ids follow the order of `samples`: the first is 2001, the second 2002. Moving a sample changes
 * its id and the number in its file names.
 */
const FIRST_ID = 2001;
const SUFFIXES = { zh: 'SC', tw: 'TC', en: 'EN' };
/** The one label of the offline list. */
const LABEL = '5190';
/** Unix seconds. */
const BANNER_DATE = 1_798_243_200;

/**
 * The sample must be the very object in `samples`. A copy is not found, and -1 would give the id
 * 2000.
 */
const id_of = (sample: Sample) => String(FIRST_ID + samples.indexOf(sample));

/**
 * A work "Drum Star" in first place gives "1_drum_star-SC.png" for zh and the ending ".png".
 * Without a language the suffix is left out, for files that all languages share.
 */
function path_of(sample: Sample, ending: string, language?: Language) {
  const name = `${samples.indexOf(sample) + 1}_${sample.work.name.toLowerCase().replaceAll(' ', '_')}`;
  return `${FOLDER}/${name}${language ? `-${SUFFIXES[language]}` : ''}${ending}`;
}

export const file_of = (...given: Parameters<typeof path_of>) => `resources/${path_of(...given)}`;
const url_of = (...given: Parameters<typeof path_of>) => `./${path_of(...given)}`;

/**
 * The result is itself JSON text, so in the written list these fields are strings that have to be
 * parsed a second time.
 */
const localised = (text: (language: Language) => string) =>
  JSON.stringify(Object.fromEntries(LANGUAGES.map((language) => [language, text(language)])));

export function write_lists() {
  const items = samples.map((sample) => ({
    id: id_of(sample),
    type: 0,
    title: localised((language) => translator(sample.work, language)(sample.work.name)),
    background_url: localised((language) => url_of(sample, '.png', language)),
    tpx_url: localised((language) => url_of(sample, '.tpx4', language)),
    preview_url: localised(() => url_of(sample, '.gif')),
    description: '',
    first_level_label: [LABEL],
    second_level_label: [],
  }));
  // Numbering comes after the filter, so samples without a banner leave no gaps in the ids and
  // ordinals.
  const banners = samples
    .filter(({ banner }) => banner)
    .map((sample, index) => ({
      id: String(index + 1),
      name: sample.work.name,
      background_url: url_of(sample, '-banner.jpg'),
      target_url: `https://editor.tavlon.example/?code=${id_of(sample)}&pid=smpl4tav`,
      ordinal: index + 1,
      created_at: BANNER_DATE,
      updated_at: BANNER_DATE,
    }));
  const write = (name: string, list: object) =>
    writeFileSync(`resources/${FOLDER}/${name}.json`, `${JSON.stringify(list, null, 2)}\n`);
  // The folder has to exist before the first write. With `recursive`, one that is already there is
  // no error.
  mkdirSync(`resources/${FOLDER}`, { recursive: true });
  write('tpx4_demo', { items, offset: 0, limit: 5, total: 25, counted: true });
  write('banners', { items: banners });
}
