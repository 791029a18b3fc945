// @vitest-environment page
import { type Doc, type as json1 } from 'ot-json1';
import { expect, test } from 'vitest';
import { type BlockDataJson, type BlockOp, Plyk } from '#plyk';
import { effect_of_rename_proc, effect_of_update_disabled, effect_of_update_param } from './procedure_call_ops.ts';

/** Two calls of "jump" with one argument, the second filled with a block that came from elsewhere. */
function make_scripts(): BlockDataJson {
  const argument = '<procedures_2_parameter_shadow name="height" value="0"/>';
  const call = (id: string, inside: string) =>
    `<block type="procedures_2_callnoreturn" id="${id}" x="100" y="200"><mutation name="jump">${argument}</mutation>
      <field name="NAME">jump</field><value name="ARG0">${inside}</value></block>`;
  const zero = '<shadow type="math_number" id="zero"><field name="NUM">0</field></shadow>';
  const random = '<block type="random" id="random"/>';
  return Plyk.json.workspace_dom_to_json(
    Plyk.xml.text_to_dom(`<xml>${call('first', zero)}${call('second', random)}</xml>`),
  );
}

function apply(effect: (scripts: BlockDataJson) => BlockOp[]): BlockDataJson {
  const scripts = make_scripts();
  const changed = effect(scripts).reduce((doc, op) => json1.apply(doc, op) as Doc, scripts as unknown as Doc);
  return changed as unknown as BlockDataJson;
}

test('calls take the new name of their function, those of other functions keep theirs', () => {
  const { first, second } = apply((scripts) =>
    effect_of_rename_proc('jump', 'fly', new Set(['second']), ['height'], scripts),
  ).blocks;
  expect(first?.fields.NAME).toBe('fly');
  expect(first?.mutation).toContain('name="fly"');
  expect(second).toEqual(make_scripts().blocks.second);
  expect(apply((scripts) => effect_of_rename_proc('swim', 'fly', new Set(), [], scripts))).toEqual(make_scripts());
});

const add = (param_name: string, index: number, scripts: BlockDataJson) =>
  effect_of_update_param('increase', 'jump', { param_name, index }, scripts);

test('a new parameter gives each call a number to fill', () => {
  const { blocks, connections } = apply((scripts) => add('speed', 1, scripts));
  for (const call of ['first', 'second']) {
    const [added, place] = Object.entries(connections[call] ?? {}).at(-1) ?? [];
    expect(place).toEqual({ type: 'input', input_type: 'value', input_name: 'ARG1' });
    expect(blocks[added ?? '']).toMatchObject({ is_shadow: true, parent_id: call, fields: { NUM: '0' } });
  }
});

test('a call of a deleted function keeps its arguments for the parameters of a new one with that name', () => {
  const { blocks, connections } = apply((scripts) => add('speed', 0, scripts));
  expect(connections).toEqual(make_scripts().connections);
  expect(blocks.second?.mutation).toContain('name="speed"');
  expect(blocks.second?.mutation).not.toContain('height');
});

test('a removed parameter takes its number along, and sets a block free that was in its place', () => {
  const { blocks, connections } = apply((scripts) =>
    effect_of_update_param('decrease', 'jump', { param_name: 'height', index: 0 }, scripts),
  );
  expect(Object.keys(blocks)).toEqual(['first', 'second', 'random']);
  expect(connections).toMatchObject({ first: {}, second: {} });
  expect(blocks.random).toMatchObject({ parent_id: null, location: [140, 240] });
  expect(blocks.first?.mutation).not.toContain('height');
});

test('calls that already are as they should be are left alone', () => {
  expect(apply((scripts) => effect_of_update_disabled('jump', true, true, scripts)).blocks.first?.disabled).toBe(true);
  expect(effect_of_update_disabled('jump', false, true, make_scripts())).toEqual([]);
});
