// @vitest-environment page
// Scripts are searched for what their blocks name.
import '#blocks/definitions/block_definitions.ts';
import { expect, test } from 'vitest';
import { create_editor_intl } from '#app/i18n/create_editor_intl.ts';
import { set_intl } from '#app/i18n/intl.ts';
import { LoadErrorCode } from '#document/load_error_code.ts';
import { en_US } from '#locales/en_US.ts';
import { LoadError } from './load_error.ts';
import { prepare_tpx } from './prepare_tpx.ts';

set_intl(create_editor_intl({ intl_lang_name: 'en', tavlon_language: en_US.tavlon, blockly_language: {} }));

test.each([
  [{ hardware_devices: { uno: { name: 'Arduino Uno' } } }, ['filtered_block']],
  [{ hardware_devices: {} }, []],
  [undefined, []],
])('a project with the old hardware record %j opens with the notices %j', async (hardware, notices) => {
  expect((await prepare_tpx({ version: 25, theatre: {}, hardware })).notices).toEqual(notices);
});

test('monitors without a stored place come one below the other', async () => {
  const variable = { name: 'points', type: 'any', value: 0 };
  const kept = { x: 5, y: 6 };
  const { tpx } = await prepare_tpx({
    version: 25,
    theatre: {},
    variables: { a: variable, b: { ...variable, position: kept }, c: variable } as never,
  });
  const places = Object.values(tpx.variables).map(({ position }) => position);
  expect(places).toEqual([{ x: -300, y: 440 }, kept, { x: -300, y: 320 }]);
});

test('what a file lists again and again is there once', async () => {
  const again = (id: string) => [id, id, id];
  const { tpx } = await prepare_tpx({
    version: 25,
    theatre: {
      scenes: { scene: { group_order: again('group') } },
      groups: { group: { actors: again('cat') } },
      actors: { cat: { styles: again('grey') } },
      styles: { grey: {} },
    } as never,
  });
  const { scenes, groups, actors } = tpx.theatre;
  expect([scenes.scene?.group_order, groups.group?.actors, actors.cat?.styles]).toEqual([['group'], ['cat'], ['grey']]);
});

test('a costume that a file lists for two sprites becomes two, which the scripts of each name as their own', async () => {
  const location = [5, 5];
  const shadows = { index: '<shadow type="get_current_costume"><field name="style_id">grey</field></shadow>' };
  const blocks = {
    a: { id: 'a', type: 'set_costume_by_id', fields: { sid: 'grey' }, location },
    b: { id: 'b', type: 'set_costume', shadows, location },
  };
  const actor = { styles: ['grey'], current_style_id: 'grey', block_data_json: { blocks } };
  const { tpx } = await prepare_tpx({
    version: 25,
    theatre: {
      actors: { cat: actor, dog: actor },
      styles: { grey: { name: 'Grey', base64_url: 'data:,it' } },
    } as never,
  });
  const { actors, styles } = tpx.theatre;
  const own = Object.values(actors).map(({ styles: [id = ''], current_style_id, block_data_json: { blocks } }) => {
    const named = [blocks.a?.fields.sid, blocks.b?.shadows.index?.match(/>([^<]+)</)?.[1]];
    expect([current_style_id, ...named]).toEqual([id, id, id]);
    return id;
  });
  expect(new Set(own).size).toBe(2);
  for (const id of own) expect(styles[id]).toMatchObject({ id, name: 'Grey', base64_url: 'data:,it' });
});

test('values of another kind are read as far as they can be, and nothing names what is not there', async () => {
  const block = { type: 'self_appear', shadows: {}, fields: {}, location: [5, 5] };
  const blocks = { a: { ...block, id: 'a', comment: {} }, b: { ...block, fields: { steps: 3, to: {} } }, c: null };
  const connections = { a: { b: { type: 'next' }, c: { type: 'next' } }, b: { a: { type: 'next' } }, c: 0 };
  const { tpx } = await prepare_tpx({
    ...JSON.parse('{ "audio": { "__proto__": {}, "song": { "name": 7, "volume": "80" } } }'),
    version: 25,
    project_name: ['Jump'],
    size: { width: 900, height: {} },
    variables: { score: { name: 'score', value: 'ten' }, names: { name: 'names', type: 'list', value: {} } },
    midimusic: [0, ['tune', null], ['march', { name: null }]],
    broadcasts: { scene: ['go', 1], other: 'go' },
    theatre: {
      scenes_order: { 0: 'scene' },
      scenes: { scene: { x: 'far', workspace_offset: { x: 3 }, group_order: ['constructor', 'group', 'copy'] } },
      groups: { group: { actors: ['gone', 'cat', null] }, copy: { actors: ['cat'] } },
      actors: {
        cat: { name: 12, visible: 0, block_data_json: { blocks, connections, comments: { note: { text: 1 } } } },
      },
    },
  } as never);
  expect(tpx).toMatchObject({ project_name: 'Blank project', size: { width: 900, height: 900 } });
  expect(tpx.audio).toEqual({ song: expect.objectContaining({ name: '7', volume: 80 }) });
  expect(Object.values(tpx.variables).map(({ value }) => value)).toEqual(['ten', []]);
  expect(tpx).toMatchObject({
    midimusic: [['march', { name: 'MIDI' }]],
    midi_order: ['march'],
    broadcasts: { scene: ['go'] },
  });
  const { scenes_order, scenes, groups, actors } = tpx.theatre;
  expect(scenes_order).toEqual(['scene']);
  expect(scenes.scene).toMatchObject({ x: 0, workspace_offset: { x: 3, y: 50 }, group_order: ['group'] });
  expect(groups).toEqual({ group: expect.objectContaining({ actors: ['cat'], scene: 'scene' }) });
  expect(actors.cat).toMatchObject({ name: '12', visible: false });
  const scripts = actors.cat?.block_data_json;
  expect(scripts?.connections).toEqual({ a: { b: { type: 'next' } }, b: {} });
  expect(scripts?.blocks).toMatchObject({ a: { comment: null }, b: { fields: { steps: '3' }, parent_id: 'a' } });
  expect(scripts?.comments.note).toMatchObject({ text: '1', size: [200, 120] });
});

test('a block that lacks nothing but its comment is completed, too: it could not be copied', async () => {
  const block = { id: 'a', type: 'self_appear', parent_id: null, mutation: '', location: [5, 5] };
  const blocks = { a: { ...block, shadows: {}, fields: {}, field_constraints: {}, field_extra_attr: {} } };
  const cat = { block_data_json: { blocks, connections: { a: {} }, comments: {} } };
  const { tpx } = await prepare_tpx({ version: 25, theatre: { scenes: {}, actors: { cat } } as never });
  expect(tpx.theatre.actors.cat?.block_data_json.blocks.a?.comment).toBeNull();
});

test('a file without any scene gets one, to go on with its actors', async () => {
  const { tpx } = await prepare_tpx({ version: 25, theatre: { scenes: {}, actors: { cat: {} } } as never });
  const { theatre } = tpx;
  const [scene] = Object.values(theatre.scenes);
  expect(theatre.styles[scene?.current_style_id ?? '']?.url).toMatch(/^data:image/);
  expect(scene?.group_order.map((id) => theatre.groups[id]?.actors)).toEqual([['cat']]);
});

test('a load that the user gives up between two versions does not count as a file that cannot be read', async () => {
  const given_up = new LoadError(LoadErrorCode.USER_CANCEL_ERROR);
  const old = { version: 23, theatre: { scenes: {}, actors: {} } };
  await expect(prepare_tpx(old, () => Promise.reject(given_up))).rejects.toBe(given_up);
});

test('images and sounds come from where their old host has moved, whichever URL is read', async () => {
  const [old, present] = ['static-old', 'static'].map((host) => `https://${host}.tavlon.example/a`);
  const { tpx } = await prepare_tpx({
    version: 25,
    theatre: { styles: { grey: { url: old, cdn_url: old } } },
    audio: { meow: { url: old } },
  } as never);
  expect(tpx.theatre.styles.grey).toMatchObject({ url: present, cdn_url: present });
  expect(tpx.audio.meow).toMatchObject({ url: present, cdn_url: '' });
});
