// @vitest-environment page
import { beforeAll, expect, test } from 'vitest';
import { set_up_blocks, speak } from '#blocks/definitions/testing/small_project.ts';
import { ControllerNumberField } from '#blocks/engine/fields/field_number_tavlon.ts';
import { block, workspace_of } from '#blocks/generators/testing/scripts.ts';
import { en_US } from '#locales/en_US.ts';
import { type BlockDataJson, Plyk } from '#plyk';
import { CandidateBlocksManager } from './candidate_blocks.ts';
import { to_display_text } from './display_text.ts';

beforeAll(() => {
  set_up_blocks();
  Plyk.registry.register('field_number_tavlon', ControllerNumberField);
  speak(en_US, 'en');
});

/**
 * Each call serializes a workspace of its own, so two calls with equal scripts give two different
 * objects, and the manager takes a different object for a change.
 */
const stored = (...scripts: string[]) => Plyk.json.workspace_to_json(workspace_of(...scripts));
/**
 * A shadow block counts as a value and is read into the text of the block around it, so this one
 * shows as [10]. A real block in the same slot shows as three dots.
 */
const ten = '<shadow type="math_number"><field name="NUM">10</field></shadow>';
/**
 * The id stands in for a variable that the menu itself does not offer. An id missing here, such as
 * 'deleted', falls back to the text of the field.
 */
const names = new Map([['of-another-actor', 'speed']]);
/**
 * The signal is never aborted, so undefined cannot come back on account of an interruption.
 */
const read = (manager: CandidateBlocksManager, scripts: Record<string, BlockDataJson>) =>
  manager.preprocess(new Map(Object.entries(scripts)), new AbortController().signal);

// Columns are the script, the text as shown and the text as matched. Matching drops brackets, dots
// and spaces, so 'move [...] steps' becomes 'movesteps', with nothing left of the inner block.
test.each([
  [block('self_go_forward', { steps: ten }), 'move [10] steps', 'move10steps'],
  [
    block('self_rotate', { degrees: '<shadow type="controller_shadow"><field name="NUM">100</field></shadow>' }),
    expect.stringContaining('[100]'),
    expect.stringContaining('100'),
  ],
  [block('self_go_forward', { steps: block('get_timer') }), 'move [...] steps', 'movesteps'],
  [block('math_arithmetic', { fields: { OP: 'MULTIPLY' }, A: ten, B: ten }), '[10] [×] [10]', '10×10'],
  [block('variables_get', { fields: { VAR: 'of-another-actor' } }), '[speed]', 'speed'],
  [block('variables_get', { fields: { VAR: 'deleted' } }), '[?]', '?'],
  [block('self_face_to', { fields: { sprite: 'Ben' } }), expect.stringMatching(/ \[Ben\]$/), expect.any(String)],
])('block %# reads as on the screen', async (xml, shown, matched) => {
  // The outermost block is read before what it holds, so the first candidate is the block under
  // test even when there is another block inside it.
  const [first] = (await read(new CandidateBlocksManager(names, false), { anna: stored(xml) })) ?? [];
  // Labels and brackets each bring their own spaces: '[10] [×] [10]' has two between neighbouring
  // brackets before they are collapsed.
  expect(
    to_display_text(first?.text_to_be_displayed ?? '')
      .replace(/ +/g, ' ')
      .trim(),
  ).toEqual(shown);
  expect(first?.text_to_be_matched).toEqual(matched);
});

test('only the entities whose scripts changed are read again', async () => {
  const manager = new CandidateBlocksManager(names, false);
  const [anna, ben] = [stored(block('self_appear')), stored(block('self_appear'))];
  const before = await read(manager, { anna, ben });
  // toBe matters here: the searcher keeps its texts by the identity of this list, so an equal copy
  // would make it build them anew.
  expect(await read(manager, { anna, ben })).toBe(before);
  const after = await read(manager, { anna, ben: stored(block('self_disappear')) });
  // Anna's progress is carried over whole, so her candidate is the very same object, while Ben's
  // script is read again.
  expect(after?.[0]).toBe(before?.[0]);
  expect(after?.map(({ text_to_be_matched }) => text_to_be_matched)).toEqual(['show', 'hide']);
  // Leaving an entity out changes no remaining script, yet the joined list has to be rebuilt
  // without it.
  expect(await read(manager, { anna })).toHaveLength(1);
});

test('a block inside others is found once, also where it does not say what it hangs on', async () => {
  const scripts = stored(block('repeat_forever', { DO: block('self_appear') }));
  // Without parents, only the connections tell that the inner block hangs on the loop. If it were
  // taken for a script of its own, it would be found twice and the length would be 3.
  for (const record of Object.values(scripts.blocks)) record.parent_id = null;
  expect(await read(new CandidateBlocksManager(names, false), { anna: scripts })).toHaveLength(2);
});

test('a class finds nothing in a hidden stack, whatever was added to it later', async () => {
  const workspace = workspace_of(block('start_on_click', { next: block('self_appear') }), block('self_disappear'));
  // Visibility is looked at only on the block at the top of a stack. With that one left out, the
  // blocks below it are never reached.
  workspace.get_top_blocks(true)[0]?.set_visible('translucent');
  const blocks = await read(new CandidateBlocksManager(names, true), { anna: Plyk.json.workspace_to_json(workspace) });
  expect(blocks?.map(({ text_to_be_matched }) => text_to_be_matched)).toEqual(['hide']);
});

test('blocks are found in the order in which one reads them, not in which they were made', async () => {
  const loop = block('repeat_forever', { DO: block('self_appear'), next: block('self_disappear') });
  const workspace = workspace_of(block('self_go_forward', { steps: ten }), loop);
  const [move] = workspace.get_top_blocks();
  // At y = 1000 the first script made lies below the loop, so its text has to come last.
  move?.set_location([0, 1000]);
  const data = Plyk.json.workspace_to_json(workspace);
  // Reversing the records makes sure that the result comes from locations and connections and not
  // from the order of the keys.
  const blocks = Object.fromEntries(Object.entries(data.blocks).reverse());
  const found = await read(new CandidateBlocksManager(names, false), { anna: { ...data, blocks } });
  expect(found?.map(({ text_to_be_matched }) => text_to_be_matched)).toEqual([
    'forever',
    'show',
    'hide',
    'move10steps',
  ]);
});
