import type { JSONOpList } from 'ot-json1';
import type { Locator, Page } from 'playwright-core';
import { expect, test } from 'vitest';
import type { workspace_panel as WorkspacePanel } from '#blocks/engine/workspace/workspace_panel.ts';
import type { project_doc_ops as ProjectDocOps } from '#document/edit/project_doc_ops.ts';
import type { ProjectDocument, VariableRecord } from '#document/project_document.ts';
import type { project_doc_adapter as ProjectDocAdapter } from '#document/store/project_doc_store.ts';
import type { BlockSvg, Plyk as PlykRoot } from '#plyk';
import { at_rest, begin_presses, move_at_a_stretch, open_page, remember } from '../support/browser.ts';

declare const Plyk: typeof PlykRoot;
declare const get_workspace_panel: () => typeof WorkspacePanel;
declare const project_doc_adapter: typeof ProjectDocAdapter;
declare const project_doc_ops: typeof ProjectDocOps;

const ACTOR = 'Velmora_Jump_Jump';
const SCENE = 'Scene';
const VARIABLE = '3f0c9a52-7d1e-4b58-9c40-1a2b3c4d5e6f';

async function open_workspace(options?: Parameters<typeof open_page>[1]) {
  const opened = await open_page('dev/editor/', options);
  await scripts(opened.page).getByText('forever').waitFor();
  // The page takes no presses in its first moment.
  await opened.page.locator('#mask').waitFor({ state: 'detached' });
  await at_rest(opened.page);
  return opened;
}

const scripts = (page: Page) => page.locator('.blocklySvg .blocklyWorkspace');
const choose = (page: Page, name: string) => page.getByRole('button', { name, exact: true }).click();

async function type_into(page: Page, shown: string, text: string) {
  await scripts(page).getByText(shown, { exact: true }).click({ force: true });
  await page.keyboard.type(text);
}

/** What the project holds of a field, in the blocks of a type that an actor or scene has. */
const get_stored = (page: Page, entity: string, type: string, field: string) =>
  page.evaluate(
    ([name, block_type, field_name]) => {
      const theatre = project_doc_adapter.getDoc()?.theatre;
      const found =
        Object.values(theatre?.actors ?? {}).find((actor) => actor.name === name) ??
        Object.values(theatre?.scenes ?? {}).find((scene) => scene.screen_name === name);
      const blocks = Object.values(found?.block_data_json?.blocks ?? {});
      return blocks.filter((block) => block.type === block_type).map(({ fields }) => fields[field_name]);
    },
    [entity, type, field] as const,
  );

const get_numbers = (page: Page, entity: string) => get_stored(page, entity, 'math_number', 'NUM');

/** Puts a block into the scripts shown as the toolbox has it. */
const add_block = (page: Page, type: string, x = 300, y = 60) =>
  page.evaluate(
    ([wanted, left, top]) => {
      const workspace = Plyk.mainWorkspace;
      const offered = workspace?.get_toolbox()?.items.flatMap(({ blocks }) => blocks) ?? [];
      const element = offered.find((block) => block.getAttribute('type') === wanted);
      if (workspace && element) Plyk.xml.dom_to_block(element, workspace).move_to(left, top);
    },
    [type, x, y] as const,
  );

/** Presses the middle of a field, or of the whole slot that it fills. */
async function press_field(page: Page, type: string, field: string, touch = false) {
  const [x, y] = await page.evaluate(
    ([block_type, name]) => {
      Plyk.mainWorkspace?.draw();
      const block = Plyk.mainWorkspace?.get_all_blocks().find((one) => one.type === block_type) as BlockSvg;
      const element = block.is_shadow() ? block.svg_group : (block.get_field(name)?.svg_group as Element);
      const { left, top, width, height } = element.getBoundingClientRect();
      return [left + width / 2, top + height / 2] as const;
    },
    [type, field] as const,
  );
  await (touch ? page.touchscreen.tap(x, y) : page.mouse.click(x, y));
}

test('each actor and scene keeps its own scripts and history, whatever is shown in between', async () => {
  await using opened = await open_workspace();
  const { page, problems } = opened;
  await type_into(page, '0.2', '0.5');
  // No press closes the field when a program changes the scene: what was typed belongs to the one before.
  await page.getByRole('button', { name: SCENE, exact: true }).dispatchEvent('click');
  expect([await get_numbers(page, ACTOR), await get_numbers(page, SCENE)]).toEqual([['0.5'], ['-2']]);

  await type_into(page, '-2', '-5');
  await choose(page, ACTOR);
  await page.getByLabel('notches').check();
  await page.getByLabel('language').selectOption('zh');
  await page.getByRole('button', { name: '撤销' }).click();
  await expect.poll(() => get_numbers(page, ACTOR)).toEqual(['0.2']);
  await expect.poll(() => get_numbers(page, SCENE)).toEqual(['-5']);
  await expect.poll(() => scripts(page).textContent()).toContain('0.2');

  // What a co-editor or a dialog has changed since cannot be undone from here.
  await type_into(page, '0.2', '0.7');
  await page.keyboard.press('Enter');
  await page.getByRole('button', { name: '撤销', disabled: false }).waitFor();
  await page.evaluate(() => {
    const panel = get_workspace_panel();
    panel.reset_workspace_stack(panel.get_current_workspace_data()?.entity_id ?? '');
  });
  await page.getByRole('button', { name: '撤销', disabled: true }).waitFor();
  expect(problems).toEqual([]);
});

test.each([
  { what: 'that nobody has scrolled yet', begin: [-39, -54], offset: { x: 0, y: 0 } },
  { what: 'from a larger window', begin: [1000, 600], offset: { x: 50, y: 50 } },
  { what: 'with free room before them', begin: [250, 250], offset: { x: 50, y: 50 } },
])('scripts $what open at their beginning', async ({ begin, offset }) => {
  await using opened = await open_workspace();
  const places = await opened.page.evaluate(
    ([[left, top], workspace_offset]) => {
      const [actor] = Object.values(project_doc_adapter.getDoc()?.theatre.actors ?? {});
      if (!actor) return [];
      const blocks = [`x="${left}" y="${top}"`, 'x="3000" y="3000"'].map(
        (at) => `<block type="start_on_click" ${at}/>`,
      );
      const block_data_json = Plyk.json.workspace_dom_to_json(Plyk.xml.text_to_dom(`<xml>${blocks.join('')}</xml>`));
      project_doc_ops.actor.set_actor_props(actor.id, { block_data_json });
      const panel = get_workspace_panel();
      panel.clear();
      panel.add_workspace({ id: actor.id, scope: 'sprite', workspace_offset });
      panel.select_workspace_by_id(actor.id);
      Plyk.mainWorkspace?.draw();
      const area = document.querySelector('#workspace')?.getBoundingClientRect();
      const block = Plyk.mainWorkspace?.get_top_blocks(true)[0]?.svg_group.getBoundingClientRect();
      return block && area ? [block.left - area.left, block.top - area.top] : [];
    },
    [begin, offset] as const,
  );
  expect(places).toHaveLength(2);
  for (const place of places) {
    expect(place).toBeGreaterThan(0);
    expect(place).toBeLessThan(150);
  }
});

test('while many blocks are put in place, the child is told; another choice comes first', async () => {
  await using opened = await open_workspace();
  const { page, problems } = opened;
  await choose(page, SCENE);
  await page.evaluate(() => {
    const [actor] = Object.values(project_doc_adapter.getDoc()?.theatre.actors ?? {});
    if (!actor) return;
    const blocks = '<block type="start_on_click"/>'.repeat(1000);
    actor.block_data_json = Plyk.json.workspace_dom_to_json(Plyk.xml.text_to_dom(`<xml>${blocks}</xml>`));
  });
  const notice = page.getByText('Loading blocks');
  const count_blocks = () => page.evaluate(() => Plyk.mainWorkspace?.get_all_blocks().length);
  await choose(page, ACTOR);
  await choose(page, SCENE);
  await notice.waitFor({ state: 'hidden' });
  await expect.poll(count_blocks).toBe(4);
  // It may stand there for a moment only, so the page itself takes note of it.
  await page.evaluate(() => {
    const loading = document.querySelector('#blockly_loading');
    if (!loading) return;
    const note = () => loading.checkVisibility() && document.body.setAttribute('data-told', '');
    new MutationObserver(note).observe(loading, { attributes: true });
  });
  await choose(page, ACTOR);
  await page.locator('body[data-told]').waitFor();
  await expect.poll(count_blocks).toBe(1000);
  await notice.waitFor({ state: 'hidden' });
  expect(problems).toEqual([]);
});

test('a key is pressed, a colour typed, a direction turned', async () => {
  await using opened = await open_workspace();
  const { page, problems } = opened;
  await add_block(page, 'on_keydown');
  await press_field(page, 'on_keydown', 'key');
  await page.keyboard.press('Shift');
  await page.getByText('Invalid input').waitFor();
  await page.keyboard.press('d');
  await page.mouse.click(700, 600);
  await expect.poll(() => get_stored(page, ACTOR, 'on_keydown', 'key')).toEqual(['68']);
  await expect.poll(() => scripts(page).textContent()).toContain('whenDkey');
  await press_field(page, 'on_keydown', 'key');
  await page.keyboard.press('k');
  await page.keyboard.press('Escape');
  await expect.poll(() => get_stored(page, ACTOR, 'on_keydown', 'key')).toEqual(['75']);

  await add_block(page, 'self_set_pen_color', 300, 200);
  const [before] = await get_stored(page, ACTOR, 'self_set_pen_color', 'color');
  await press_field(page, 'self_set_pen_color', 'color');
  await expect.poll(() => get_stored(page, ACTOR, 'self_set_pen_color', 'color')).toEqual([before]);
  await page.getByLabel('Hex').fill('00ff00');
  await page.keyboard.press('Escape');
  await expect.poll(() => get_stored(page, ACTOR, 'self_set_pen_color', 'color')).toEqual(['#00FF00']);

  await add_block(page, 'self_point_towards', 300, 260);
  await press_field(page, 'controller_shadow', 'NUM');
  await at_rest(page);
  const { x, y, width } = (await page.locator('.dial').boundingBox()) as { x: number; y: number; width: number };
  await page.mouse.move(x + width - 20, y + width / 2 + 30);
  await page.mouse.down();
  await page.mouse.move(x + width / 2, y + 20, { steps: 4 });
  await page.mouse.up();
  await page.keyboard.press('Enter');
  await expect.poll(() => get_stored(page, ACTOR, 'controller_shadow', 'NUM')).toEqual(['90']);
  await press_field(page, 'controller_shadow', 'NUM');
  await page.locator('.dial').click({ position: { x: width - 20, y: width / 2 } });
  await page.keyboard.type('30');
  await page.keyboard.press('Enter');
  await expect.poll(() => get_stored(page, ACTOR, 'controller_shadow', 'NUM')).toEqual(['30']);
  // What a co-editor makes of it meanwhile shows, and stays when the field is left.
  await press_field(page, 'controller_shadow', 'NUM');
  await page.evaluate(() => {
    const actor = get_workspace_panel().get_current_workspace_data()?.entity_id ?? '';
    const [number] = Plyk.mainWorkspace?.get_all_blocks().filter(({ type }) => type === 'controller_shadow') ?? [];
    const path = ['theatre', 'actors', actor, 'block_data_json', 'blocks', number?.id ?? '', 'fields', 'NUM'];
    project_doc_adapter.applyOpFromServer([[...path, { r: '30', i: '45' }]], '7');
  });
  await page.locator('.dial').getByText('45°').waitFor();
  await page.keyboard.press('Enter');
  expect(await get_stored(page, ACTOR, 'controller_shadow', 'NUM')).toEqual(['45']);
  expect(problems).toEqual([]);
});

test('a palette opens below its field as long as the window has room for it there, then above', async () => {
  await using opened = await open_workspace();
  const { page } = opened;
  await add_block(page, 'self_set_pen_color');
  for (const [y, is_below] of [
    [420, true],
    [620, false],
  ] as const) {
    const block = await page.evaluate((top) => {
      const [pen] = Plyk.mainWorkspace?.get_all_blocks().filter(({ type }) => type === 'self_set_pen_color') ?? [];
      pen?.move_to(300, top);
      Plyk.mainWorkspace?.draw();
      return (pen as BlockSvg).svg_group.getBoundingClientRect().toJSON() as DOMRect;
    }, y);
    await press_field(page, 'self_set_pen_color', 'color');
    const palette = (await page.locator('.colour-palette').boundingBox()) as DOMRect;
    expect([palette.y >= block.bottom - 4, palette.y + palette.height <= block.top + 4]).toEqual([is_below, !is_below]);
    await page.keyboard.press('Escape');
  }
});

test('menus stay in the window and close without a change, by mouse and by touch', async () => {
  await using opened = await open_workspace({ hasTouch: true });
  const { page, problems } = opened;
  await add_block(page, 'get_3', 740, 600);
  const menu = page.getByRole('menu').first();
  const close = [
    () => page.keyboard.press('Escape'),
    () => page.mouse.click(400, 500),
    () => page.touchscreen.tap(400, 500),
    () => page.keyboard.press('Enter'),
    () => press_field(page, 'get_3', 'attribute'),
  ];
  for (const [index, act] of close.entries()) {
    await press_field(page, 'get_3', 'attribute', index === 2);
    const { x, y, width, height } = (await menu.boundingBox()) as DOMRect;
    expect(x >= 0 && y >= 0 && x + width <= 1280 && y + height <= 800).toBe(true);
    await act();
    await menu.waitFor({ state: 'detached' });
  }
  await expect.poll(() => get_stored(page, ACTOR, 'get_3', 'attribute')).toEqual(['0']);

  // A menu in the menu opens under the finger too, on the side where there is room.
  await press_field(page, 'get_3', 'attribute', true);
  await page.getByRole('menuitem', { name: 'effect' }).tap();
  await page.getByRole('menuitemradio', { name: 'brightness' }).tap();
  await expect.poll(() => get_stored(page, ACTOR, 'get_3', 'attribute')).toEqual(['9']);
  expect(problems).toEqual([]);
});

test('a menu in a menu is reached straight across other entries, and by the arrow keys', async () => {
  await using opened = await open_workspace();
  const { page, problems } = opened;
  await add_block(page, 'bump', 300, 60);
  const edge = page.getByRole('menuitem', { name: 'edge' });
  for (const [steps, name, value] of [
    [4, 'bottom-edge', '__edge_bottom'],
    [60, 'top-edge', '__edge_top'],
  ] as const) {
    await press_field(page, 'bump', 'sprite2');
    await edge.hover({ position: { x: 20, y: 20 } });
    const { x, y, height } = (await page.getByRole('menuitemradio', { name }).boundingBox()) as DOMRect;
    await move_at_a_stretch(page, x + 60, y + height / 2, steps);
    await page.mouse.down();
    await page.mouse.up();
    await expect.poll(() => get_stored(page, ACTOR, 'bump', 'sprite2')).toEqual([value]);
  }
  // Another entry, reached along the menu, is meant at once.
  await press_field(page, 'bump', 'sprite2');
  await edge.hover({ position: { x: 20, y: 20 } });
  await page.getByRole('menuitem', { name: 'team tag' }).hover({ position: { x: 20, y: 20 } });
  await page.getByText('red').waitFor();
  await page.keyboard.press('Escape');

  await press_field(page, 'bump', 'sprite2');
  // From the chosen edge to the mouse pointer and back, then into its menu, out and in again.
  const keys = ['ArrowUp', 'ArrowDown', 'Enter', 'ArrowDown', 'ArrowLeft', 'ArrowRight', 'ArrowDown', 'Enter'];
  for (const key of keys) await page.keyboard.press(key);
  await expect.poll(() => get_stored(page, ACTOR, 'bump', 'sprite2')).toEqual(['__edge_left']);
  expect(problems).toEqual([]);
});

test('a variable that is renamed or deleted is so in the scripts of all', async () => {
  await using opened = await open_workspace();
  const { page, problems } = opened;
  await page.evaluate((id) => {
    project_doc_ops.variable.add_variable({
      id,
      name: 'score',
      value: 0,
      type: 'any',
      is_global: true,
    } as VariableRecord);
  }, VARIABLE);
  for (const entity of [SCENE, ACTOR]) {
    await choose(page, entity);
    await add_block(page, 'variables_set');
    await press_field(page, 'variables_set', 'VAR');
    await page.getByRole('menuitemradio', { name: 'score' }).click();
  }
  await page.evaluate((variable_id) => {
    project_doc_ops.variable.set_variable({ variable_id, edit_type: 'name', name: 'points' });
  }, VARIABLE);
  await expect.poll(() => scripts(page).textContent()).toContain('setpoints');
  await choose(page, SCENE);
  await expect.poll(() => scripts(page).textContent()).toContain('setpoints');

  await page.evaluate((id) => project_doc_ops.variable.remove_variable(id), VARIABLE);
  await expect.poll(() => scripts(page).textContent()).toContain('set?');
  await expect.poll(() => get_stored(page, SCENE, 'variables_set', 'VAR')).toEqual(['?']);
  await expect.poll(() => get_stored(page, ACTOR, 'variables_set', 'VAR')).toEqual(['?']);
  expect(problems).toEqual([]);
});

test('a broadcast that comes back with its block is offered again', async () => {
  await using opened = await open_workspace();
  const { page, problems } = opened;
  const get_names = () =>
    page.evaluate(() => {
      const { theatre, broadcasts } = project_doc_adapter.getDoc() as ProjectDocument;
      return broadcasts[theatre.scenes_order[0] ?? ''];
    });
  await choose(page, SCENE);
  await add_block(page, 'self_broadcast');
  await page.evaluate(() => {
    const blocks = Plyk.mainWorkspace?.get_all_blocks() ?? [];
    const find = (wanted: string) => blocks.find(({ type }) => type === wanted);
    find('broadcast_input')?.set_field_value('MESSAGE', 'boo');
    find('self_broadcast')?.dispose();
    // As a run does that finds no block with the name.
    const [scene = ''] = project_doc_adapter.getDoc()?.theatre.scenes_order ?? [];
    project_doc_ops.broadcast.updata_broadcast(scene, ['go']);
  });
  await expect.poll(get_names).toEqual(['go']);
  await page.keyboard.press('Control+Z');
  await expect.poll(get_names).toEqual(['go', 'boo']);
  expect(problems).toEqual([]);
});

/** Drags a block out of the category of functions. */
async function take_function(page: Page, block: Locator, y: number) {
  await page.getByRole('treeitem', { name: 'Function' }).click();
  // The flyout slides in.
  await at_rest(page);
  await block.hover({ force: true, position: { x: 30, y: 10 } });
  await page.mouse.down();
  await page.mouse.move(700, y, { steps: 4 });
  await page.mouse.up();
}

test('a double click on the plus of a block adds one, and opens nothing that has come into its place', async () => {
  await using opened = await open_workspace();
  const { page } = opened;
  await page.evaluate(() => {
    const workspace = Plyk.mainWorkspace;
    workspace?.clear();
    const block = Plyk.xml.text_to_dom('<block type="ask_and_choose"><mutation items="2"/></block>');
    if (workspace) Plyk.xml.dom_to_block(block, workspace).move_to(300, 100);
  });
  await at_rest(page);
  const { x, y, width, height } = (await scripts(page)
    .locator('.blocklyMutationButton')
    .last()
    .boundingBox()) as DOMRect;
  const press = await begin_presses(page);
  for (const time of [0, 200]) {
    await press(x + width / 2, y + height / 2, time);
    // A hand is slower than a frame.
    await page.evaluate(() => Plyk.mainWorkspace?.draw());
  }
  const choices = await page.evaluate(() => Plyk.mainWorkspace?.get_top_blocks()[0]?.get_mutation_text());
  expect(choices).toBe('<mutation items="3"/>');
  expect(await page.locator('.blocklyHtmlInput:focus').count()).toBe(0);
});

test('a function changes wherever it is called, and never gets a name that says nothing', async () => {
  await using opened = await open_workspace();
  const { page, problems } = opened;
  const flyout = page.locator('.blocklyFlyout');
  const call = flyout.locator('.blocklyBlock', { hasText: /^new_function$/ }).first();
  await take_function(page, flyout.locator('.blocklyBlock').first(), 100);
  for (const entity of [ACTOR, SCENE]) {
    await choose(page, entity);
    await take_function(page, call, 400);
    // The menus of a game AI name functions too.
    await page.evaluate((xml) => {
      if (Plyk.mainWorkspace) Plyk.xml.dom_to_block(Plyk.xml.text_to_dom(xml), Plyk.mainWorkspace).move_to(300, 550);
    }, '<block type="auto_player_set_action"><mutation items="2"/><field name="ACTION1">new_function</field></block>');
  }
  await choose(page, ACTOR);
  await press_field(page, 'procedures_2_defnoreturn', 'NAME');
  // At once: the dialog takes every letter, however fast a child types.
  await page.keyboard.press('Control+a');
  await page.keyboard.type('function');
  await page.getByText('Function cannot be named').waitFor();
  const name = page.getByRole('textbox');
  await name.fill('jump');
  await name.press('Enter');
  for (const entity of [ACTOR, SCENE]) {
    await expect.poll(() => get_stored(page, entity, 'procedures_2_callnoreturn', 'NAME')).toEqual(['jump']);
    await expect.poll(() => get_stored(page, entity, 'auto_player_set_action', 'ACTION1')).toEqual(['jump']);
  }
  for (const [key, expected] of [
    ['Control+z', 'new_function'],
    ['Control+y', 'jump'],
  ] as const) {
    await page.keyboard.press(key);
    for (const entity of [ACTOR, SCENE]) {
      await expect.poll(() => get_stored(page, entity, 'auto_player_set_action', 'ACTION1')).toEqual([expected]);
    }
  }
  await expect.poll(() => scripts(page).textContent()).toContain('jump');

  await press_field(page, 'procedures_2_defnoreturn', 'ADD');
  await page.keyboard.type('height');
  await page.keyboard.press('Enter');
  await choose(page, SCENE);
  await type_into(page, '0', '7');
  await choose(page, ACTOR);
  await press_field(page, 'procedures_2_defnoreturn', 'REMOVE');
  await expect.poll(() => get_numbers(page, SCENE)).not.toContain('7');
  await page.keyboard.press('Control+z');
  await expect.poll(() => get_numbers(page, SCENE)).toContain('7');
  expect(problems).toEqual([]);
});

test('a call stays selected, and takes what is typed, while a friend gives its function a name and a parameter', async () => {
  await using opened = await open_workspace();
  const { page, problems } = opened;
  const call = await page.evaluate(
    (texts) => {
      const blocks = texts.map((xml) => {
        if (!Plyk.mainWorkspace) throw new Error('There is no workspace.');
        return Plyk.xml.dom_to_block(Plyk.xml.text_to_dom(xml), Plyk.mainWorkspace);
      });
      for (const [index, block] of blocks.entries()) block.move_to(300, 60 + 200 * index);
      return blocks[1]?.id ?? '';
    },
    [
      '<block type="procedures_2_defnoreturn"><mutation><arg name="far"/></mutation><field name="NAME">jump</field><value name="PARAMS0"><block type="procedures_2_stable_parameter"><field name="param_name">far</field></block></value></block>',
      '<block type="procedures_2_callnoreturn"><mutation name="jump"><procedures_2_parameter_shadow name="far" value="0"/></mutation><value name="ARG0"><shadow type="math_number"><field name="NUM">41</field></shadow></value></block>',
    ],
  );
  await scripts(page).getByText('41', { exact: true }).click({ force: true });
  await page.evaluate((id) => {
    for (const [entity, { block_data_json }] of Object.entries(project_doc_adapter.getDoc()?.theatre.actors ?? {})) {
      const { blocks, connections } = block_data_json;
      const definition = Object.values(blocks).find(({ type }) => type === 'procedures_2_defnoreturn');
      const number = Object.keys(connections[id] ?? {})[0] ?? '';
      if (!definition) continue;
      const place = ['theatre', 'actors', entity, 'block_data_json'];
      const parameter = '<procedures_2_parameter_shadow name="high" value="0"/>';
      const mutation = blocks[id]?.mutation.replace('jump', 'hop').replace('</mutation>', `${parameter}</mutation>`);
      const high = { ...blocks[number], id: 'high', fields: { NUM: '0' } };
      const link = { type: 'input', input_type: 'value', input_name: 'ARG1' };
      const ops: JSONOpList[] = [
        [...place, 'blocks', definition.id, 'fields', 'NAME', { r: true, i: 'hop' }],
        [...place, 'blocks', id, 'fields', 'NAME', { r: true, i: 'hop' }],
        [...place, 'blocks', id, 'mutation', { r: true, i: mutation as string }],
        [...place, 'blocks', 'high', { i: high as never }],
        [...place, 'connections', id, 'high', { i: link }],
      ];
      project_doc_adapter.applyOpFromServer(ops, '7');
    }
  }, call);
  await scripts(page).getByText('high', { exact: true }).waitFor();
  await page.keyboard.type('7');
  await page.keyboard.press('Enter');
  await expect.poll(() => get_numbers(page, ACTOR)).toContain('7');
  expect(await page.evaluate(() => (Plyk.mainWorkspace?.selected as BlockSvg | null)?.id)).toBe(call);
  expect(problems).toEqual([]);
});

test('a parameter stays in the head of its function when its reporter is dropped there', async () => {
  await using opened = await open_workspace();
  const { page } = opened;
  await page.evaluate((xml) => {
    if (Plyk.mainWorkspace) Plyk.xml.dom_to_block(Plyk.xml.text_to_dom(xml), Plyk.mainWorkspace).move_to(300, 60);
  }, '<block type="procedures_2_defnoreturn"><mutation><arg name="height"/></mutation><value name="PARAMS0"><block type="procedures_2_stable_parameter"><field name="param_name">height</field></block></value></block>');
  const { x = 0, y = 0 } = (await scripts(page).getByText('height', { exact: true }).boundingBox()) ?? {};
  await page.mouse.move(x + 5, y + 5);
  await page.mouse.down();
  await page.mouse.move(x + 15, y + 35, { steps: 4 });
  await page.mouse.up();
  const get_parents = () =>
    page.evaluate(() =>
      Object.fromEntries(
        Plyk.mainWorkspace?.get_all_blocks().map((block) => [block.type, block.parent_block?.type]) ?? [],
      ),
    );
  await expect.poll(get_parents).toHaveProperty('procedures_2_parameter');
  expect(await get_parents()).toMatchObject({
    procedures_2_stable_parameter: 'procedures_2_defnoreturn',
    procedures_2_parameter: undefined,
  });
});

test('a dialog that a tap has opened takes what is typed, and keeps keys from the blocks behind it', async () => {
  await using opened = await open_workspace({ hasTouch: true });
  const { page } = opened;
  await take_function(page, page.locator('.blocklyFlyout .blocklyBlock').first(), 100);
  await press_field(page, 'procedures_2_defnoreturn', 'NAME', true);
  await page.getByRole('dialog').waitFor();
  await page.keyboard.press('Control+a');
  await page.keyboard.type('jump');
  const field = page.getByRole('dialog').getByRole('textbox');
  expect(await field.inputValue()).toBe('jump');
  await page.getByRole('dialog').press('Control+z');
  await field.fill('jump');
  await field.press('Enter');
  await expect.poll(() => get_stored(page, ACTOR, 'procedures_2_defnoreturn', 'NAME')).toEqual(['jump']);
});

test('a block of the flyout says what it does while the pointer rests on it', async () => {
  await using opened = await open_workspace();
  const { page } = opened;
  await page.getByRole('treeitem', { name: 'Control' }).click();
  const flyout = page.locator('.blocklyFlyout');
  await at_rest(page);
  const wait = flyout.locator('.blocklyBlock', { hasText: 'secs' });
  await wait.first().hover({ force: true, position: { x: 12, y: 10 } });
  const help = page.getByText('等待指定时间');
  await help.waitFor();
  await page.mouse.move(600, 500);
  await help.waitFor({ state: 'detached' });
});

test('menus in the toolbox offer what the project has now, seen from whose scripts are edited', async () => {
  await using opened = await open_workspace();
  const { page, problems } = opened;
  const flyout = page.locator('.blocklyFlyout');
  const open_category = (name: string) => page.getByRole('treeitem', { name, exact: true }).click();
  await page.evaluate(() => project_doc_ops.toolbox.set_toolbox_state({ camera: true, block_ai_game: true }));
  await open_category('AR');
  await flyout.getByText('myself').waitFor();
  await open_category('GameAI');
  await flyout.getByText('performance').waitFor();
  await page.evaluate((id) => {
    const variable = { id, name: 'score', value: 0, type: 'any', is_global: true } as VariableRecord;
    project_doc_ops.variable.add_variable(variable);
  }, VARIABLE);
  await open_category('AR');
  await open_category('GameAI');
  await flyout.getByText('score', { exact: true }).waitFor();
  await choose(page, SCENE);
  await open_category('AR');
  await flyout.getByText('theatre').waitFor();
  expect(problems).toEqual([]);
});

test('a flyout that is to stay beside the scripts is there from the start, and only another category takes its place', async () => {
  const prepare = async (page: Page) => void (await remember(page, { is_flyout_auto_close: 'false' }));
  await using opened = await open_workspace({ prepare });
  const { page } = opened;
  const flyout = page.locator('.blocklyFlyout');
  await flyout.getByText('when game starts').waitFor();
  await page.getByRole('treeitem', { name: 'Control' }).click();
  await flyout.getByText('wait until').waitFor();
  await choose(page, SCENE);
  await page.locator('[role=treeitem][disabled]').waitFor();
  await page.evaluate(() => Plyk.utils.hide_chaff());
  expect(await flyout.getByText('wait until').isVisible()).toBe(true);
  const size = page.viewportSize() ?? expect.fail();
  await page.setViewportSize({ ...size, width: 500 });
  await flyout.waitFor({ state: 'hidden' });
  await page.setViewportSize(size);
  await flyout.waitFor();
});

test('a script dragged out of the block area goes along as a small image, and comes back when it is let go', async () => {
  await using opened = await open_workspace();
  const { page, problems } = opened;
  const before = await page.evaluate(() => Plyk.mainWorkspace?.get_top_blocks()[0]?.get_location());
  await scripts(page).getByText('when game starts').hover({ force: true });
  await page.mouse.down();
  await page.mouse.move(600, 20, { steps: 5 });
  const image = page.locator('.tavlonBlockDraggingReplacement .ghost');
  await image.waitFor();
  await page.mouse.up();
  await image.waitFor({ state: 'detached' });
  await expect.poll(() => page.evaluate(() => Plyk.mainWorkspace?.get_top_blocks()[0]?.get_location())).toEqual(before);
  await expect.poll(() => page.getByRole('button', { name: 'Undo' }).getAttribute('disabled')).not.toBeNull();
  expect(problems).toEqual([]);
});
