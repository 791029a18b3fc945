import { expect, test } from 'vitest';
import { read_pieces } from './read_pieces.ts';

test.each([
  ['vlmo-midi_Song?obb=jazz_low&inst=beat&mode=1', {}, { inst: 'beat', obb: 'jazz_low' }],
  ['Song?inst=piano', { inst: 'guitar', obb: null }, { inst: 'guitar', obb: '__NONE__' }],
  ['100% Song', {}, { inst: 'game', obb: '__NONE__' }],
])('a stored piece "%s" with %j has the sounds %j', (name, stored, sounds) => {
  const data = { header: { name, tempos: [] }, tracks: [], ...stored };
  expect(read_pieces([['song', { data }]])).toMatchObject([['song', { data: { header: data.header, ...sounds } }]]);
});
