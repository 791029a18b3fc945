import { expect, test } from 'vitest';
import { notes_at, parse } from '#features/midi/piece.ts';
import { buildMidiJson, read_piece } from '../painted_piece.ts';
import { NoteGridModel } from './note_grid_model.ts';
import { NoteGridTool } from './note_grid_tool.ts';
import { getRowNoteNames, MidiPainterMode, type Point } from './rows.ts';

const { COMPLEX, SIMPLE } = MidiPainterMode;

/** Notes are written "pitch:column+length". */
function tool_with(written: string) {
  const notes = [...written.matchAll(/(\w+):(\d+)\+(\d+)/g)].map(([, name = '', time, duration]) => ({
    name,
    time: Number(time),
    duration: Number(duration),
  }));
  return new NoteGridTool(new NoteGridModel(notes, COMPLEX));
}
const written = ({ model }: NoteGridTool) =>
  model.notes
    .map(({ name, time, duration }) => `${name}:${time}+${duration}`)
    .sort()
    .join(' ');

/** The middle of a cell. */
const at = (name: string, column: number) => ({
  x: 40 * column + 20,
  y: 34 * getRowNoteNames(COMPLEX).indexOf(name) + 17,
});

function drag(tool: NoteGridTool, from: Point, ...way: Point[]) {
  tool.press(from);
  for (const point of way) tool.move(point);
  tool.release(way.at(-1) ?? from);
}

test.each<[string, string, [Point, ...Point[]], string]>([
  ['a click draws', '', [at('A4', 2)], 'A4:2+1'],
  ['a click deletes', 'A4:1+3 B4:2+1', [at('A4', 2)], 'B4:2+1'],
  ['a level drag draws', '', [at('C4', 3), at('C4', 4), at('E4', 6)], 'C4:3+4'],
  ['a drawn note displaces', 'C4:5+4 D4:5+1', [at('C4', 3), at('C4', 5)], 'C4:3+3 D4:5+1'],
  ['the end stretches', 'C4:0+2 C4:4+1 C4:5+1', [at('C4', 1), at('C4', 4)], 'C4:0+5 C4:5+1'],
  ['the end shrinks to a column', 'C4:2+3', [at('C4', 4), at('C4', 0)], 'C4:2+1'],
  ['the body moves', 'C4:0+2', [at('C4', 0), at('G4', 5)], 'G4:5+2'],
  ['a short note moves once it has left its row', 'C4:0+1', [at('C4', 0), at('D4', 0), at('C4', 5)], 'C4:5+1'],
  ['what is moved past the end is cut', 'C4:0+4', [at('C4', 0), at('C4', 286)], 'C4:286+2'],
  ['what is moved off the top is gone', 'C4:0+2', [at('C4', 0), { x: 20, y: -20 }], ''],
])('%s, in one undo step', (_, before, way, after) => {
  const tool = tool_with(before);
  drag(tool, ...way);
  expect(written(tool)).toBe(after);
  tool.undo();
  expect(written(tool)).toBe(before);
  tool.redo();
  expect(written(tool)).toBe(after);
});

test('a selection is moved over itself, stays selected, is copied and deleted', () => {
  const tool = tool_with('C4:1+1 C4:2+1 E4:1+2 G3:1+1');
  drag(tool, at('F4', 0), at('C4', 2));
  drag(tool, at('C4', 1), at('C4', 2));
  expect(written(tool)).toBe('C4:2+1 C4:3+1 E4:2+2 G3:1+1');
  tool.copy();
  tool.delete();
  expect(written(tool)).toBe('G3:1+1');
  tool.paste(at('C6', 0));
  drag(tool, at('E5', 11));
  expect(written(tool)).toBe('C5:10+1 C5:11+1 E5:10+2 G3:1+1');
  tool.undo();
  tool.undo();
  expect(written(tool)).toBe('C4:2+1 C4:3+1 E4:2+2 G3:1+1');
});

test.each([
  ['on it', at('C4', 1)],
  ['beside it', at('C5', 9)],
])('a click %s only releases a selection', (_, point) => {
  const tool = tool_with('C4:1+1');
  drag(tool, at('F4', 0), at('C4', 2));
  drag(tool, point);
  expect([written(tool), tool.selection]).toEqual(['C4:1+1', []]);
});

test('thirty steps can be undone', () => {
  const tool = tool_with('');
  for (let column = 0; column < 31; column++) drag(tool, at('C4', column));
  for (let step = 0; step < 31; step++) tool.undo();
  expect(written(tool)).toBe('C4:0+1');
});

test('notes that the simple mode hides cannot be selected or heard, and are saved', () => {
  const tool = tool_with('A4:1+1 B4:1+1 D4:1+1');
  tool.model.set_mode(SIMPLE);
  drag(tool, { x: 0, y: -90 }, { x: 200, y: 250 });
  tool.delete();
  const piece = buildMidiJson(tool.model, read_piece(undefined).settings);
  expect(piece && notes_at(parse(piece), 1)).toMatchObject([{ name: 'D4' }]);
  const reopened = new NoteGridModel(read_piece(piece).notes, COMPLEX);
  const again = buildMidiJson(reopened, read_piece(piece).settings);
  expect(again && notes_at(parse(again), 1)).toMatchObject([{ name: 'B4' }, { name: 'D4' }]);
});

test.each([
  ['C4:0+2 B4:100+1', 0.5],
  ['B4:100+1', undefined],
])('in the simple mode the notes %s last %s seconds', (notes, duration) => {
  const { model } = tool_with(notes);
  model.set_mode(SIMPLE);
  expect(buildMidiJson(model, read_piece(undefined).settings)?.duration).toBe(duration);
});

test('a chord in a single track opens whole, on an instrument that is no longer offered', () => {
  const notes = ['C4', 'E4', 'G4'].map((name) => ({ name, time: 0, duration: 0.25 }));
  const header = { name: 'chord', tempos: [{ bpm: 120 }] };
  const opened = read_piece({ header, tracks: [{ notes }], inst: 'beat', obb: '__NONE__' });
  expect(opened.notes.map(({ name }) => name)).toEqual(['C4', 'E4', 'G4']);
  expect(opened.settings.inst).toBe('beat');
});
