// @vitest-environment happy-dom
import { expect, test } from 'vitest';
import type { ProjectDocument } from '#document/project_document.ts';
import { init_basic_blocks, Plyk, Workspace } from '#plyk';
import { define_unknown_blocks } from './unknown_blocks.ts';

test('blocks that this editor does not know can be moved about, and lose nothing', () => {
  init_basic_blocks(Plyk);
  const scripts = Plyk.json.workspace_dom_to_json(
    Plyk.xml.text_to_dom(`<xml><block type="on_board" id="hat"><field name="PORT">7</field><next>
      <block type="light" id="light"><mutation colours="2"/><value name="LED"><shadow type="math_number" id="n"><field name="NUM">1</field></shadow></value>
      <next><block type="light" id="second"/></next></block></next></block></xml>`),
  );
  const theatre = {
    scenes: {},
    actors: { cat: { block_data_json: scripts } },
  } as unknown as ProjectDocument['theatre'];
  expect([define_unknown_blocks(theatre), define_unknown_blocks(theatre)]).toEqual([true, false]);
  const workspace = new Workspace();
  Plyk.json.json_to_workspace(scripts, workspace);
  workspace.get_block_by_id('hat')?.move_to(50, 60);
  const moved = Plyk.json.workspace_to_json(workspace);
  expect(moved.connections).toEqual(scripts.connections);
  expect(moved.blocks.hat).toMatchObject({ fields: { PORT: '7' }, location: [50, 60] });
  expect(moved.blocks.light).toMatchObject({
    mutation: '<mutation colours="2"/>',
    shadows: scripts.blocks.light?.shadows,
  });
});
