import { expect, test } from 'vitest';
import { type BlockKeywords, match_blocks } from './match_blocks.ts';

const effects: [string, string][] = [
  ['colour', '0'],
  ['brightness', '2'],
];
const blocks: BlockKeywords[] = [
  { static_kw: 'move10steps', dynamic_kws: [] },
  { static_kw: 'setcoloureffectto10', dynamic_kws: [{ field_name: 'scope', options: effects }] },
  {
    static_kw: 'playsoundding',
    dynamic_kws: [{ field_name: 'sound_id', shadow_input_name: 'audio', options: [['Bright bell', 'bell']] }],
  },
  { static_kw: 'Répéterl’action', dynamic_kws: [] },
];

test.each([
  ['STEPS move', [0]],
  ['move10', [0]],
  ['ｍｏｖｅ　１０', [0]],
  ['move sound', []],
  ['bright', [1, 2]],
  ['bright set', [1]],
  ["Repeter l'action", [3]],
  ['  ', []],
])('"%s" finds the blocks %j', (keyword, places) => {
  expect(match_blocks(blocks, keyword).map(({ index }) => index)).toEqual(places);
});

test('a hit names the options that matched', () => {
  expect(match_blocks(blocks, 'bright').map(({ field_data }) => field_data)).toEqual([
    [{ field_name: 'scope', field_value: '2' }],
    [{ field_name: 'sound_id', shadow_input_name: 'audio', field_value: 'bell' }],
  ]);
});

test('the first 20 are enough', () => {
  expect(match_blocks(Array(30).fill(blocks[0]), 'move').at(-1)?.index).toBe(19);
});
