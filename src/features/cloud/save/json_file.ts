import { in_slices } from '#app/utils/in_slices.ts';

/** Down to single actors: project, theatre, actors. */
const DEPTH = 3;
/** In characters. Making a blob takes as long as writing its text. */
const PART_LENGTH = 100_000;

function* json_pieces(value: unknown, depth: number): Generator<string> {
  if (depth === 0 || !value || Object.getPrototypeOf(value) !== Object.prototype) return yield JSON.stringify(value);
  yield '{';
  const entries = Object.entries(value).filter(([, one]) => one !== undefined);
  for (const [index, [key, one]] of entries.entries()) {
    yield `${index > 0 ? ',' : ''}${JSON.stringify(key)}:`;
    yield* json_pieces(one, depth - 1);
  }
  yield '}';
}

/** Written in turns, since a large project in one go stalls the page. The value must not change meanwhile. */
export async function json_file(value: unknown) {
  const parts: Blob[] = [];
  let text = '';
  await in_slices(json_pieces(value, DEPTH), (piece) => {
    text += piece;
    if (text.length < PART_LENGTH) return;
    parts.push(new Blob([text]));
    text = '';
  });
  return new Blob([...parts, text], { type: 'application/json' });
}
