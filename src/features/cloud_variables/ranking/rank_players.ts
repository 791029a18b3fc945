import type { RankingEntry } from '../cloud_variable_state.ts';

/** Asked of the service: one more than is shown, since the user's own row may be among them. */
export const MAX_NUM_RANKING_ITEMS = 31;

/** What other players have set is data: a name is only ever a text, an avatar only ever an image. */
function read_entry(item: unknown): RankingEntry {
  const { identifier, nickname, avatar_url, value } = (item ?? {}) as Record<string, unknown>;
  const is_image = typeof avatar_url === 'string' && /^(https?:\/\/|data:image\/)/i.test(avatar_url);
  return {
    identifier: String(identifier),
    nickname: typeof nickname === 'string' ? nickname : '',
    avatar_url: is_image ? avatar_url : '',
    value,
  };
}

const score = ({ value }: RankingEntry) => (typeof value === 'number' ? value : -Number.MAX_VALUE);

/** The service's rows with the user's present value in place of the stored one, the best first. */
export function rank_players(items: unknown[], own: RankingEntry) {
  const others = items.map(read_entry).filter(({ identifier }) => identifier !== own.identifier);
  const user_list = [...others, read_entry(own)]
    .sort((a, b) => score(b) - score(a))
    .filter((row, index, rows) => rows.findIndex(({ identifier }) => identifier === row.identifier) === index)
    .slice(0, MAX_NUM_RANKING_ITEMS - 1);
  return {
    user_list,
    rank_num: user_list.findIndex(({ identifier }) => identifier === own.identifier) + 1 || undefined,
  };
}

export function format_score(value: unknown) {
  if (typeof value !== 'number') return '-';
  return Math.abs(value) < 1e10 ? String(value) : value.toExponential(5);
}
