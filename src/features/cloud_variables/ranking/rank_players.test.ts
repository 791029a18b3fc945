import { expect, test } from 'vitest';
import { rank_players } from './rank_players.ts';

const player = (identifier: string, value: number, avatar_url = '') => ({
  identifier,
  nickname: '',
  avatar_url,
  value,
});

test('the user’s present value replaces the stored one, and follows equal ones', () => {
  const { user_list, rank_num } = rank_players([player('me', 50), player('a', 9), player('b', 7)], player('me', 7));
  expect([user_list.map(({ identifier }) => identifier), rank_num]).toEqual([['a', 'b', 'me'], 3]);
});

test('a user below the 30 best has no place', () => {
  const better = Array.from({ length: 40 }, (_, index) => player(`${index}`, 8));
  expect(rank_players(better, player('me', 7))).toMatchObject({ user_list: { length: 30 }, rank_num: undefined });
});

test.each([
  ['https://a.example/b.png', true],
  ['data:image/png;base64,AA', true],
  ['javascript:alert(1)', false],
  ['file:///etc/passwd', false],
])('the avatar %s is shown: %s', (url, is_shown) => {
  expect(rank_players([player('a', 2, url)], player('me', 1)).user_list[0]?.avatar_url).toBe(is_shown ? url : '');
});
