import { expect, test } from 'vitest';
import { record_defaults } from '#coll';
import { type BlockDataJson, type BlockRecord, PROCEDURE_BLOCK_TYPES } from '#plyk';
import { merge_scripts } from './merge_scripts.ts';

const { DEF, CALL_NORETURN } = PROCEDURE_BLOCK_TYPES;
const types: Record<string, string> = { define: DEF, call: CALL_NORETURN };

/**
 * Reads "a b=1, c@7": below a is b, with a value; c is a script of its own, and lies at 7. A value of "define" or "call"
 * is the name of a function, and a call that ends in "!" is off.
 */
function read(text: string): BlockDataJson {
  const scripts: BlockDataJson = { blocks: {}, connections: {}, comments: {} };
  for (const script of text.split(', ').filter(Boolean)) {
    let above: string | undefined;
    for (const word of script.split(' ')) {
      const [, id = '', value = '', place = '', off] = /^(\w+)=?(\w*)@?(\d*)(!?)$/.exec(word) ?? [];
      const type = types[id.replace(/\d/, '')] ?? 'self_go_forward';
      const parent_id = above ?? null;
      const location = [above ? 0 : Number(place || 1), 0];
      scripts.blocks[id] = {
        ...record_defaults.block(),
        id,
        type,
        parent_id,
        location,
        disabled: off ? true : null,
        fields: { NAME: value },
      } as unknown as BlockRecord;
      scripts.connections[id] = {};
      if (above) scripts.connections[above] = { [id]: { type: 'next' } };
      above = id;
    }
  }
  return scripts;
}

test.each([
  ['different scripts', 'a b, c', 'a=1 b, c', 'a b, c=2', 'a=1 b, c=2', 'nothing'],
  ['the same script, alike', 'a b', 'a=1 b', 'a=1 b', 'a=1 b', 'nothing'],
  ['one value, and another script', 'a b, c', 'a=1 b, c=1', 'a b=2, c', 'a b=2, c=1', 'values'],
  ['several values of one script', 'a b', 'a=1 b=1', 'a b=2', 'a b=2', 'work'],
  ['one script by adding new blocks', 'a', 'a mine', 'a theirs', 'a theirs', 'work'],
  ['one script, which one of them has moved', 'a b, c', 'a=1 b, c@5', 'a@7 b, c=2', 'a=1@7 b, c=2@5', 'nothing'],
  ['one script, which both have moved', 'a', 'a@5', 'a@7', 'a@7', 'nothing'],
  [
    'one script, of which one has only lost a function',
    'a call1=f',
    'a=1 call1=f',
    'a call1=f!',
    'a=1 call1=f!',
    'nothing',
  ],
  ['a script that they have deleted', 'a b, c', 'a=1 b, c', 'c', 'a=1 b, c', 'nothing'],
  ['a script that the user has deleted', 'a b, c', 'c', 'a b=2, c', 'a b=2, c', 'values'],
  ['scripts that the user has joined', 'a b, c, d', 'a b c=1, d', 'a, b, c, d=2', 'a, b, c, d=2', 'work'],
  ['scripts between which a block has gone', 'a b, c, d', 'a=1 b, c, d=1', 'a, c b, d', 'a, c b, d=1', 'values'],
  [
    'what a function does, and a call of it',
    'define1=f a, call1=f',
    'define1=f a=1, call1=f',
    'define1=f a, call1=f b',
    'define1=f a=1, call1=f b',
    'nothing',
  ],
])('two people have changed %s', (_, base, mine, theirs, merged, lost) => {
  expect(merge_scripts(read(base), read(mine), read(theirs))).toEqual({ merged: read(merged), lost });
});

test('what one builds stays when another writes a note on a block of that script, and folds it', () => {
  const [old, built] = [read('a'), read('a b c')];
  const with_note = ({ blocks, ...others }: BlockDataJson) =>
    ({ ...others, blocks: { ...blocks, a: { ...blocks.a, comment: 'Try 5.', collapsed: true } } }) as BlockDataJson;
  const expected = { merged: with_note(built), lost: 'nothing' };
  expect(merge_scripts(old, built, with_note(old))).toEqual(expected);
  expect(merge_scripts(old, with_note(old), built)).toEqual(expected);
});

test('a call whose function is gone keeps what one knew of that, and what each has typed for it', () => {
  function read_call(notes: string) {
    const scripts = read('call=f');
    const mutation = `<mutation name="f" id="gone" function="gone" ${notes}/>`;
    Object.assign(scripts.blocks.call as BlockRecord, { mutation });
    return scripts;
  }
  const old = read_call('was="f far"');
  const changed = read_call('was="f far high" spare="high 7"');
  const typed = read_call('was="f far" spare="far 5"');
  expect(merge_scripts(old, changed, typed).merged).toEqual(read_call('was="f far high" spare="far 5 high 7"'));
  expect(merge_scripts(old, typed, changed).merged).toEqual(read_call('was="f far high" spare="high 7 far 5"'));
});
