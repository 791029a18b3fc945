import { expect, test } from 'vitest';
import { type Area, joined, overlap } from '../drawing/area.ts';
import { find_explained } from './explained_script.ts';
import { line_up } from './line_up.ts';

type Box = [x: number, y: number, width: number, height: number];
const area_of = ([left, top, width, height]: Box): Area => ({ left, top, right: left + width, bottom: top + height });

const SCRIPTS = { first: area_of([100, 200, 200, 200]), second: area_of([100, 600, 200, 100]) };
const note_at = (x: number, y: number) => area_of([x, y, 200, 120]);
/** On the first block of a script. */
const hanging_from = ({ right, top }: Area) => area_of([right + 20, top, 140, 80]);

test.each([
  ['above a script', [100, 70], 'first'],
  ['beside a script', [320, 250], 'first'],
  ['beside the end of a script', [320, 390], 'first'],
  ['between two scripts', [100, 410], 'second'],
  ['that begins on the last line of a script above', [100, 385], 'second'],
  ['below the last script', [100, 710], undefined],
  ['far from all', [700, 200], undefined],
] as const)('a note %s', (_where, [x, y], script) => {
  expect(find_explained(note_at(x, y), Object.entries(SCRIPTS))).toBe(script);
});

test('clean scripts keep their notes, cover none, and stay as they are when they are cleaned again', () => {
  let scripts = new Map<string, Area>([
    ['left', area_of([0, 300, 200, 40])],
    ['right', area_of([500, 200, 300, 400])],
    ['hidden', area_of([0, -900, 200, 400])],
  ]);
  let notes = new Map<string, Area>([
    ['above left', note_at(0, 150)],
    ['beside left', note_at(220, 330)],
    ['before left', note_at(-220, 310)],
    ['above right', note_at(520, 70)],
    ['before right', note_at(280, 210)],
    ['alone', note_at(0, 900)],
  ]);
  const explain = () =>
    new Map(
      [...notes].flatMap(([note, area]) => {
        const script = find_explained(area, scripts);
        return script ? [[note, script] as const] : [];
      }),
    );
  const before = explain();
  expect(Object.fromEntries(before)).toEqual({
    'above left': 'left',
    'beside left': 'left',
    'before left': 'left',
    'above right': 'right',
    'before right': 'right',
  });
  const clean = () => {
    const to_place = new Map(
      [...scripts].map(([name, area]) => {
        const hanging = name === 'right' ? [hanging_from(area)] : [];
        return [name, { place: [area.left, area.top] as const, area, hanging, whole: hanging.reduce(joined, area) }];
      }),
    );
    const places = line_up(to_place, notes, explain(), [100, 50], (name) => name === 'hidden');
    const put = (areas: Map<string, Area>, where: Map<string, [number, number]>) =>
      new Map(
        [...areas].map(([name, { left, top, right, bottom }]) => {
          const [x, y] = where.get(name) ?? [0, 0];
          return [name, area_of([x, y, right - left, bottom - top])];
        }),
      );
    scripts = put(scripts, places.scripts);
    notes = put(notes, places.notes);
    return [...scripts.values(), ...notes.values(), hanging_from(scripts.get('right') ?? expect.fail())];
  };
  const clean_once = clean();
  expect(scripts.get('hidden')?.top).toBe(Math.max(...clean_once.map(({ top }) => top)));
  expect(Math.min(...clean_once.map(({ top }) => top))).toBe(50);
  for (const [index, a] of clean_once.entries()) {
    for (const b of clean_once.slice(index + 1)) expect(overlap(a, b)).toBe(false);
  }
  expect(explain()).toEqual(before);
  expect(clean()).toEqual(clean_once);
});
