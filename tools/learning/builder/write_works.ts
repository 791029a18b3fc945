/*
 * Opens one editor page on a small bench project, builds each work through it and writes the
 * document as JSON to its file. The page makes the block data and the lettering, while Node puts
 * the rest together. The works go one after another, since they share the page's workspace.
 */
import { mkdirSync, readFileSync, writeFileSync } from 'node:fs';
import { dirname } from 'node:path';
import type { Studio } from '../editor.ts';
import type { Language, Work } from '../source/work.ts';
import { build_document, type Editor } from './document.ts';
import { build_scripts, draw_lettering } from './in_page.ts';

type WorkFile = { work: Work; language: Language; file: string };

const font = (name: string, subset: string) =>
  readFileSync(`node_modules/@fontsource/${name}/files/${name}-${subset}-400-normal.woff2`, 'base64');

/** The playful Chinese font has no traditional characters. */
const lettering_font = (language: Language) =>
  language === 'zh' ? font('zcool-kuaile', 'chinese-simplified') : font('lilita-one', 'latin');

/**
 * The page needs a document to open, and that document is built before there is a page. The bench
 * has no scripts or lettering, so empty answers are enough for it.
 */
const NO_EDITOR: Editor = {
  build_scripts: async () => ({ blocks: {}, connections: {}, comments: {} }),
  draw_lettering: async () => '',
};

/** Builds the works in one editor, which has the toolbox categories of them all. */
export async function write_works(studio: Studio, files: WorkFile[]) {
  const bench: Work = {
    name: 'Bench',
    toolbox: files.flatMap(({ work }) => work.toolbox ?? []),
    scenes: [{ name: 'Scene', styles: ['farm'], actors: [{ name: 'Actor', styles: ['star'] }] }],
  };
  await using page = await studio.open(await build_document(bench, 'en', NO_EDITOR), 'en');
  const editor: Editor = {
    build_scripts: (scripts) => page.evaluate(build_scripts, scripts),
    draw_lettering: (lettering, language) =>
      page.evaluate(draw_lettering, [lettering, lettering_font(language)] as const),
  };
  for (const { work, language, file } of files) {
    mkdirSync(dirname(file), { recursive: true });
    writeFileSync(file, JSON.stringify(await build_document(work, language, editor)));
  }
}
