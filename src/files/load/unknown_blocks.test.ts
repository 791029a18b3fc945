// @vitest-environment page
import { expect, test } from 'vitest';
import type { ProjectDocument } from '#document/project_document.ts';
import { type BlockDataJson, init_basic_blocks, Plyk, Workspace } from '#plyk';
import { define_unknown_blocks } from './unknown_blocks.ts';

init_basic_blocks(Plyk);

const read = (xml: string) => Plyk.json.workspace_dom_to_json(Plyk.xml.text_to_dom(`<xml>${xml}</xml>`));

/** Opens a project with these scripts, and moves the block "hat". */
function open_and_move(scripts: BlockDataJson) {
  const theatre = { scenes: {}, actors: { cat: { block_data_json: scripts } } };
  expect(define_unknown_blocks(theatre as unknown as ProjectDocument['theatre'])).toBe(true);
  const workspace = new Workspace();
  Plyk.json.json_to_workspace(scripts, workspace);
  workspace.get_block_by_id('hat')?.move_to(50, 60);
  return workspace;
}

test('blocks that this editor does not know can be moved about, and lose nothing', () => {
  const scripts = read(`<block type="on_board" id="hat"><field name="PORT">7</field><next>
    <block type="light" id="light"><mutation colours="2"/><value name="LED"><shadow type="math_number" id="n"><field name="NUM">1</field></shadow></value>
    <next><block type="light" id="second"/></next></block></next></block>`);
  const stored = {
    field_extra_attr: { PORT: { allow_text: true } },
    field_constraints: { PORT: { min: 0, max: 9, precision: 1, mod: null } },
  };
  Object.assign(scripts.blocks.hat ?? {}, stored);
  const moved = Plyk.json.workspace_to_json(open_and_move(scripts));
  expect(moved.connections).toEqual(scripts.connections);
  expect(moved.blocks.hat).toMatchObject({ ...stored, fields: { PORT: '7' }, location: [50, 60] });
  expect(moved.blocks.light).toMatchObject({
    mutation: '<mutation colours="2"/>',
    shadows: scripts.blocks.light?.shadows,
  });
});

test('a shadow of tags that never end holds up nothing', () => {
  const scripts = read('<block type="on_board" id="hat"/>');
  Object.assign(scripts.blocks.hat ?? {}, { shadows: { PIN: '<block '.repeat(200_000) } });
  const theatre = { scenes: {}, actors: { cat: { block_data_json: scripts } } };
  expect(define_unknown_blocks(theatre as unknown as ProjectDocument['theatre'])).toBe(true);
});

test('in the next project the same type may have other fields, and a shadow that is unknown too', () => {
  open_and_move(read('<block type="on_board" id="hat"><field name="PORT">7</field></block>'));
  const workspace = open_and_move(
    read(`<block type="on_board" id="hat"><field name="EDGE">up</field><value name="PIN">
      <shadow type="pin" id="pin"><field name="NAME">A0</field></shadow><block type="math_number" id="n"/></value></block>`),
  );
  workspace.get_block_by_id('n')?.unplug();
  const { blocks } = Plyk.json.workspace_to_json(workspace);
  expect([blocks.hat?.fields, blocks.pin?.fields]).toEqual([{ EDGE: 'up' }, { NAME: 'A0' }]);
});
