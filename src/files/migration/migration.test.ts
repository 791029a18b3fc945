// @vitest-environment page
import { createIntl } from 'react-intl';
import { beforeAll, expect, test } from 'vitest';
import { set_intl } from '#app/i18n/intl.ts';
import { block_definitions } from '#blocks/definitions/block_definitions.ts';
import { categories } from '#blocks/toolbox/categories.ts';
import { midi_blocks } from '#features/midi/blocks/midi_blocks.ts';
import { phone_category } from '#features/phone_controller/phone_category.ts';
import { physics_categories } from '#features/physics/physics_categories.ts';
import { type BlockDataJson, Plyk } from '#plyk';
import { mark_controller_shadows } from './block_data_steps.ts';
import { apply_message_names, rename_messages } from './message_names.ts';
import { migrate_tpx } from './migrate_tpx.ts';
import { convert_procedures } from './old_procedures.ts';
import type { OldTpx } from './old_tpx.ts';
import { rename_blocks, renames_of_version_17, renames_of_version_18 } from './renamed_blocks.ts';
import { upgrade_value_inputs } from './value_inputs.ts';

categories.add({ ...phone_category, ...physics_categories });

beforeAll(() => {
  set_intl(createIntl({ locale: 'en', messages: { 'broadcast/name': 'broadcast' } }));
  block_definitions.add(midi_blocks);
});

/** What a change makes of scripts, without ids and looks. */
function rewrite(xml: string, change: (scripts: Element) => void) {
  const scripts = Plyk.xml.text_to_dom(`<xml>${xml}</xml>`);
  change(scripts);
  const text = Plyk.xml.dom_to_text(scripts).replace(/^<xml>|<\/xml>$/g, '');
  return text.replace(/ (id|inline|visible|constraints)="[^"]*"/g, '').replace(/<(\w+)([^<>]*)><\/\1>/g, '<$1$2/>');
}

const number = '<shadow type="math_number"><field name="NUM">2</field></shadow>';
const menu = (type: string, field: string, text: string) =>
  `<shadow type="${type}"><field name="${field}">${text}</field></shadow>`;

test.each([
  ['<block type="get_2"/>', '<block type="get_3"/>'],
  [
    '<block type="set_volume_or_rate"><field name="audio">s1</field><field name="audio_key">rate</field><value name="audio_value"/></block>',
    `<block type="set_volume_or_rate_2"><field name="audio_key">rate</field><value name="audio">${menu('get_whole_audios', 'sound_id', 's1')}</value><value name="audio_value"/></block>`,
  ],
  [
    '<block type="play_audio"><field name="audio">s1</field><next><block type="wait"/></next></block>',
    `<block type="play_audio_2"><value name="audio">${menu('get_audios', 'sound_id', 's1')}</value><next><block type="wait"/></next></block>`,
  ],
  [
    `<block type="check_sence"><field name="options">in</field><value name="scene">${number}<block type="x"/></value></block>`,
    `<block type="check_screen"><field name="is_stay">in</field><value name="screen">${menu('get_sensing_current_scene', 'scene', '?')}<block type="x"/></value></block>`,
  ],
  [
    `<block type="set_costume_by_index"><value name="index">${number}</value></block>`,
    `<block type="set_costume"><value name="index">${menu('get_current_costume', 'style_id', '?')}<block type="shadow_number"><value name="VALUE">${number}</value></block></value></block>`,
  ],
  [
    `<block type="set_scene_by_index"><comment>mine</comment><value name="index">${number}<block type="x"/></value></block>`,
    `<block type="switch_to_screen"><value name="screen">${menu('get_current_scene', 'scene', '?')}<block type="x"/></value><comment>mine</comment></block>`,
  ],
  [
    `<block type="self_set_y"><value name="y">${number}</value></block>`,
    `<block type="self_set_position"><field name="coordinary">y</field><value name="value">${number}</value></block>`,
  ],
  [
    `<block type="self_change_x"><value name="value">${number}</value></block>`,
    `<block type="self_change_coordinate"><field name="coordinary">x</field><field name="increase">increase</field><value name="value">${number}</value></block>`,
  ],
  ['<block type="check_sence"/>', '<block type="check_sence"/>'],
  [
    '<block type="get_choice"/><block type="wait"/>',
    '<block type="get_choice_or_index"><field name="type">select_content</field></block><block type="wait"/>',
  ],
  [
    `<block type="self_change_pen_shade"><value name="steps">${number}</value></block>`,
    `<block type="self_set_pen_color_property"><field name="scope">brightness</field><value name="val">${number}</value></block>`,
  ],
  ['<shadow type="get_choice"/>', '<shadow type="get_choice"/>'],
])('%s becomes %s', (old, renamed) => {
  const rename_all = (scripts: Element) => {
    rename_blocks(scripts, renames_of_version_17);
    rename_blocks(scripts, renames_of_version_18);
  };
  expect(rewrite(old, rename_all)).toBe(renamed);
});

test('functions keep their parameters, and their calls what is given to them', () => {
  const zero = '<shadow type="math_number"><field name="NUM">0</field></shadow>';
  const definition =
    '<block type="procedures_defnoreturn"><mutation><arg name="a"/></mutation><field name="PARAMS">a</field></block>';
  expect(rewrite(definition, convert_procedures)).toBe(
    `<block type="procedures_2_defnoreturn"><mutation><arg name="a"/></mutation><value name="PARAMS0">${zero}<block type="procedures_2_stable_parameter"><field name="param_name">a</field></block></value></block>`,
  );
  const call =
    '<block type="procedures_callreturn"><mutation name="f"><arg name="a"/></mutation><field name="WITH">w</field><field name="ARGNAME0">a</field><value name="ARG0"><block type="x"/></value></block>';
  const converted = `<block type="procedures_2_callreturn"><mutation name="f"><procedures_2_parameter_shadow name="a"/></mutation><value name="ARG0">${zero}<block type="x"/></value></block>`;
  expect(rewrite(call, convert_procedures)).toBe(converted);
  expect(rewrite(converted, convert_procedures)).toBe(converted);
  const typed = `<value name="VALUE">${number}</value></block>`;
  expect(rewrite(`<block type="procedures_return_value">${typed}`, convert_procedures)).toBe(
    `<block type="procedures_2_return_value"><mutation items="1"/>${typed}`,
  );
});

test('numbers get a socket, and what a broadcast says becomes a message of the project', () => {
  const messages = new Set<string>();
  const upgrade = (scripts: Element) => upgrade_value_inputs(scripts, messages);
  expect(rewrite('<block type="math_number"><field name="NUM">2</field></block>', upgrade)).toBe(
    `<block type="shadow_number"><value name="VALUE">${number}</value></block>`,
  );
  // The listener has no message; the one below it is another block's.
  const said = '<value name="message"><shadow type="text"><field name="TEXT">a &amp; b</field></shadow></value>';
  const listener = `<block type="self_listen"><next><block type="self_broadcast">${said}</block></next></block>`;
  expect(rewrite(listener, upgrade)).toBe(
    `<block type="self_listen"><next><block type="self_broadcast"><value name="message">${menu('broadcast_input', 'MESSAGE', 'a &amp; b')}</value></block></next><value name="message">${menu('broadcast_input', 'MESSAGE', 'HI')}</value></block>`,
  );
  expect([...messages]).toEqual(['HI', 'a & b']);
  expect(() => rewrite('<block id="7"/>', upgrade)).toThrow('No type attr in block');
});

test('messages with names that are not allowed any more get names of their own', () => {
  const renamed = rename_messages(['go', 'g o', 'g.o', '??', '!!', 'x'.repeat(25), '开始'], 'broadcast');
  expect(Object.fromEntries(renamed)).toEqual({
    'g o': 'go1',
    'g.o': 'go2',
    '??': 'broadcast1',
    '!!': 'broadcast2',
    ['x'.repeat(25)]: 'x'.repeat(20),
  });
  const hangul = (index: number) => String.fromCharCode(0xac00 + index);
  const many = Array.from({ length: 60_000 }, (_, i) => hangul(i % 250) + hangul(Math.floor(i / 250)));
  expect(new Set(rename_messages(many, 'broadcast').values()).size).toBe(many.length);
});

test('a text that lies over a renamed message still says it', () => {
  const text = menu('text', 'TEXT', 'go!');
  const said = `<block type="self_broadcast"><value name="message">${text}<block type="text"><field name="TEXT">go!</field></block></value></block>`;
  const other = '<block type="text"><field name="TEXT">go!</field></block>';
  const upgrade = (scripts: Element) => {
    upgrade_value_inputs(scripts, new Set());
    apply_message_names(scripts, new Map([['go!', 'go']]));
  };
  expect(rewrite(said + other, upgrade).match(/go!?/g)).toEqual(['go', 'go', 'go!']);
});

test('a message that is put together is still heard under the new name', () => {
  const level = `<value name="ADD0">${menu('text', 'TEXT', 'level ')}</value>`;
  const join = (inside: string) => `<block type="text_join">${inside}</block>`;
  const said = `<block type="self_broadcast"><value name="message">${menu('text', 'TEXT', 'level 1')}${join(`<value name="ADD0">${join(level)}</value>`)}</value></block>`;
  const upgrade = (scripts: Element) => {
    upgrade_value_inputs(scripts, new Set());
    apply_message_names(scripts, new Map([['level 1', 'level1']]));
  };
  expect(rewrite(said + join(level), upgrade).match(/level ?1?/g)).toEqual(['level1', 'level', 'level ']);
});

test('a dial sets only the direction, a slider every number of its block, covered or not', () => {
  const input = (input_name: string) => ({ type: 'input', input_type: 'value', input_name });
  const shadow = (type: string) => `<shadow id="n" type="${type}"/>`;
  const types = 'set_gravity math_number math_number self_set_friction math_number self_point_towards get_timer';
  const blocks = Object.fromEntries(types.split(' ').map((type, i) => [i, { type, shadows: {} }]));
  const shadows = { degrees: shadow('math_number') };
  Object.assign(blocks[5] ?? {}, { shadows });
  const connections = {
    0: { 1: input('dir'), 2: input('force'), 3: { type: 'next' } },
    3: { 4: input('val'), 5: { type: 'next' } },
    5: { 6: input('degrees') },
  };
  mark_controller_shadows({ blocks, connections, comments: {} } as unknown as BlockDataJson);
  expect(Object.values(blocks).map(({ type }) => type)).toEqual([
    'set_gravity',
    'controller_shadow',
    'math_number',
    'self_set_friction',
    'controller_shadow',
    'self_point_towards',
    'get_timer',
  ]);
  expect(shadows).toEqual({ degrees: shadow('controller_shadow') });
});

const old_project = () =>
  ({
    version: 11,
    width: 620,
    height: 900,
    variables: { v: { position: { x: 0, y: 0 } } },
    audio: { s: { url: 'https://cdn.example/100%.mp3' } },
    midimusic: [['old', { id: 'old' }]],
    theatre: {
      current_scene: 'scene',
      actors: {
        cat: {
          xml_image: 'x',
          rotation: 1,
          styles: ['c1', 's2'],
          blocksXML: '<variables/><block type="reset_timer" id="same" x="5" y="6"/>',
        },
        dog: {
          styles: ['s2'],
          blocksXML:
            '<block type="x" id="same"/><block type="get_midis" id="m"><field name="midimusic_id">old</field></block><block type="procedures_callnoreturn" id="c"><mutation name="jump"/></block><comment id="n" x="7" y="8">Later</comment>',
        },
        stray: { styles: [] },
      },
      scenes: { scene: { actors: ['cat', 'dog'], styles: ['c1'] } },
      styles: { s2: { url: `data:image/png;base64,${'A'.repeat(100)}`, rotate_center: { x: 1, y: 2 } } },
      style_collections: { c1: { styles: ['c2', 's6'] }, c2: { styles: ['s5', 'c1'] } },
    },
  }) as unknown as OldTpx & { midimusic: [string, { id: string }][] };

test('a project of the first version that opens comes through all steps', async () => {
  const tpx = old_project();
  await migrate_tpx(tpx);
  const { theatre, midimusic } = tpx;
  const { cat, dog } = theatre.actors;
  expect(tpx).toMatchObject({ version: 25, size: { width: 620, height: 900 }, broadcasts: {}, variable_order: ['v'] });
  expect(tpx.toolbox).toMatchObject({ physics: false, mobile_control: false });
  expect(tpx.variables?.v?.position).toEqual({ x: -310, y: 450 });
  expect(tpx.audio?.s).toEqual({ base64_url: '', cdn_url: 'https://cdn.example/100%.mp3' });
  expect(theatre.styles?.s2).toMatchObject({ cdn_url: '', pivot: { x: 1, y: 2 } });
  expect(JSON.stringify(tpx)).not.toMatch(/blocksXML|xml_image|style_collections|current_scene|stray/);

  expect([cat?.styles, theatre.scenes.scene?.styles]).toEqual([
    ['s5', 's6', 's2'],
    ['s5', 's6'],
  ]);
  expect(cat).toMatchObject({ rotation: -1, scene: 'scene' });
  const [top, bottom] = theatre.scenes.scene?.group_order ?? [];
  expect([theatre.groups?.[top ?? '']?.actors, theatre.groups?.[bottom ?? '']?.actors]).toEqual([['dog'], ['cat']]);

  const blocks_of = (entity = cat) => Object.values(entity?.block_data_json?.blocks ?? {});
  expect(blocks_of(cat)).toMatchObject([{ type: 'set_timer_state', id: 'same', location: [5, 6] }]);
  expect(blocks_of(dog)[0]?.id).toMatch(/^\w{20}$/);
  expect(blocks_of(dog)[1]?.fields).toEqual({ midimusic_id: midimusic[0]?.[0] });
  expect(blocks_of(dog)[2]?.fields).toEqual({ NAME: 'jump' });
  expect(dog?.block_data_json?.comments.n).toMatchObject({ text: 'Later', location: [7, 8] });
  expect(midimusic[0]?.[0]).toBe(midimusic[0]?.[1].id);
  expect(blocks_of(theatre.scenes.scene).map(({ type }) => type)).toEqual([
    'start_on_click',
    'show_hide_timer',
    'set_timer_state',
  ]);
  expect(theatre.timer).toEqual({ position: { x: 164, y: 408 }, scale: 1 });
});

test('a project of this version or a newer one stays as it is', async () => {
  for (const version of [25, 26, undefined]) {
    const tpx = { version };
    await migrate_tpx(tpx as never);
    expect(tpx).toEqual({ version });
  }
  await expect(migrate_tpx({ version: 10 } as never)).rejects.toThrow('There is no way from version 10.');
});
