import type { Page } from 'playwright-core';
import { build_piece, NO_OBB, type PieceSettings, type RawMidi, type ToneNote } from '#features/midi/piece.ts';
import { program_project } from '#runtime/testing/program_project.ts';
import type { TestBlock } from '#vorn/testing';
import { at_rest, double_click_at } from '../../support/browser.ts';

export const piece_of = (notes: ToneNote[], settings: Partial<PieceSettings> = {}) =>
  build_piece(notes, { bpm: 120, inst: 'game', obb: NO_OBB, ...settings });

/** The text of a project file with one actor, and pieces by their names, which are their ids too. */
export function midi_project(scripts: TestBlock[][], pieces: Record<string, RawMidi> = {}) {
  return JSON.stringify({
    ...JSON.parse(program_project({ Scene: { Cat: scripts } })),
    toolbox: { midimusic: true },
    midimusic: Object.entries(pieces).map(([id, data]) => [id, { id, name: id, data, vol: 100, mode: 0 }]),
    midi_order: Object.keys(pieces),
  });
}

export const open_midi_panel = (page: Page) => page.getByRole('treeitem', { name: 'MIDI' }).click();

export async function add_midi(page: Page, way: 'Create' | 'Import') {
  await page.getByRole('button', { name: 'MIDI Music', exact: true }).click();
  await page.getByRole('menuitem', { name: way }).click();
}

export async function import_midi(page: Page, text: string) {
  const chooser = page.waitForEvent('filechooser');
  await add_midi(page, 'Import');
  await (await chooser).setFiles({ name: 'song.vxmid', mimeType: 'application/json', buffer: Buffer.from(text) });
}

/** Waits until the piano roll has come to rest, and gives the mouse's way to a point of its canvas. */
export async function piano_roll(page: Page) {
  const canvas = page.locator('#canvas');
  await canvas.waitFor();
  await at_rest(page);
  const { x: left = 0, y: top = 0 } = (await canvas.boundingBox()) ?? {};
  const move = (x: number, y: number, steps = 1) => page.mouse.move(left + x, top + y, { steps });
  return {
    move,
    click: (x: number, y: number, button: 'left' | 'right' = 'left') => page.mouse.click(left + x, top + y, { button }),
    double_click: (x: number, y: number) => double_click_at(page, left + x, top + y),
    async drag(from: [number, number], to: [number, number]) {
      await move(...from);
      await page.mouse.down();
      await move(...to, 8);
      await page.mouse.up();
    },
  };
}
