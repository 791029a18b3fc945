// Scripts are searched for what their blocks name.
import '#blocks/definitions/block_definitions.ts';
import { type Doc, type JSONOpList, moveOp } from 'ot-json1';
import { expect, test } from 'vitest';
import { apply_ops, is_lasting, map_scripts } from '#coll';
import { find_procedures, index_functions, PROCEDURE_BLOCK_TYPES, with_functions } from '#plyk';
import type { ProjectDocument } from '../project_document.ts';
import { add_reference_field } from '../references/entity_reference_fields.ts';
import { type Lost, merge } from './merge.ts';

const { DEF, CALL_NORETURN } = PROCEDURE_BLOCK_TYPES;

// A block of a feature, which has a menu of functions.
add_reference_field('procedures_dropdown', 'procedure_name', ['procedure']);

const entity = (id: string, { styles = [`${id} style`], ...more }: { styles?: string[]; [key: string]: unknown }) => ({
  id,
  name: id,
  x: 1,
  styles,
  current_style_id: styles[0] ?? '',
  block_data_json: { blocks: {}, connections: {}, comments: {} },
  ...more,
});
const group = (actor: string) => ({ id: `${actor} group`, actors: [actor], scene: 'a', is_group: false });

/** Two scenes, of which the first has a cat and a dog. */
const base = {
  project_name: 'Game',
  theatre: {
    scenes_order: ['a', 'b'],
    scenes: {
      a: entity('a', { screen_name: 'a', actors: [], group_order: ['cat group', 'dog group'] }),
      b: entity('b', { screen_name: 'b', actors: [], group_order: [] }),
    },
    actors: { cat: entity('cat', { scene: 'a' }), dog: entity('dog', { scene: 'a' }) },
    groups: { 'cat group': group('cat'), 'dog group': group('dog') },
    styles: Object.fromEntries(
      ['a', 'b', 'cat', 'dog'].map((id) => [
        `${id} style`,
        { id: `${id} style`, name: id, url: 'first', rotate_center: { x: 1, y: 1 } },
      ]),
    ),
    videos: {},
  },
  variables: { list: { id: 'list', name: 'list', value: ['1'] } },
  variable_order: ['list'],
  cloud_variables: {},
  audio: { meow: { id: 'meow', name: 'meow', url: 'meow' } },
  audio_order: ['meow'],
  midimusic: [['song', { id: 'song', name: 'song', data: { inst: 'piano' } }]],
  midi_order: ['song'],
  matrix: {},
  models: {},
  broadcasts: { a: ['Hi'] },
} as unknown as ProjectDocument;

type Ops = JSONOpList[];
const set = (path: string, i: Doc): JSONOpList => [...path.split('/'), { r: true, i }];
const add = (path: string, i: Doc): JSONOpList => [...path.split('/'), { i }];
const remove = (path: string): JSONOpList => [...path.split('/'), { r: true }];
const list_item = (path: string, at: number, change: { i?: Doc; r?: true }): JSONOpList => [
  ...path.split('/'),
  at,
  change,
];
const order = 'theatre/scenes/a/group_order';
const delete_cat: Ops = [
  remove('theatre/actors/cat'),
  remove('theatre/styles/cat style'),
  remove('theatre/groups/cat group'),
  list_item(order, 0, { r: true }),
];
const bring_back_owl: Ops = [
  add('theatre/actors/owl', entity('owl', { scene: 'a', styles: ['hat'] }) as unknown as Doc),
  add('theatre/groups/owl group', group('owl')),
  list_item(order, 0, { i: 'owl group' }),
];
const delete_scene = (id: string, at: number): Ops => [
  remove(`theatre/scenes/${id}`),
  list_item('theatre/scenes_order', at, { r: true }),
];
const delete_sound: Ops = [remove('audio/meow'), list_item('audio_order', 0, { r: true })];
const delete_list: Ops = [remove('variables/list'), list_item('variable_order', 0, { r: true })];
const delete_song: Ops = [list_item('midimusic', 0, { r: true }), list_item('midi_order', 0, { r: true })];

const scripts_of = (actor: string) => `theatre/actors/${actor}/block_data_json`;
const blocks_of = (actor: string) => `${scripts_of(actor)}/blocks`;
const block = (type: string, fields: object, more = {}) => ({
  type,
  fields,
  location: [0, 0],
  shadows: {},
  mutation: '',
  ...more,
});
const add_block = (actor: string, id: string, type = 'self_go_forward', fields = {}, more = {}) =>
  add(`${blocks_of(actor)}/${id}`, { id, ...block(type, fields, more) } as unknown as Doc);
const play = (actor: string, id: string, audio: string) => add_block(actor, id, 'play_audio', { audio });
const define = (actor: string, id: string, NAME = 'jump') => add_block(actor, id, DEF, { NAME });
const note = (id: string) => ` id="${id}" function="${id}"`;
const call = (actor: string, id: string, NAME = 'jump', more = {}) =>
  add_block(
    actor,
    id,
    CALL_NORETURN,
    { NAME },
    // A call that is off knows whose it was.
    {
      mutation: `<mutation name="${NAME}"${'disabled' in more ? note(id === 'call' ? 'function' : 'gone') : ''}/>`,
      ...more,
    },
  );
const name_of = (actor: string, id: string) => `${blocks_of(actor)}/${id}/fields/NAME`;

type Case = { before?: Ops; mine: Ops; theirs: Ops; merged: Ops; lost?: Lost };

const cases: Record<string, Case> = {
  'two sprites': {
    mine: [set('theatre/actors/cat/x', 2)],
    theirs: [set('theatre/actors/dog/x', 3)],
    merged: [set('theatre/actors/cat/x', 2), set('theatre/actors/dog/x', 3)],
  },
  'one place': {
    mine: [set('theatre/actors/cat/x', 2)],
    theirs: [set('theatre/actors/cat/x', 3)],
    merged: [set('theatre/actors/cat/x', 3)],
  },
  'one name': {
    mine: [set('project_name', 'Mine')],
    theirs: [set('project_name', 'Theirs')],
    merged: [set('project_name', 'Theirs')],
    lost: 'values',
  },
  'one list of ids': {
    mine: [list_item('toolbox_order', 0, { i: 'mine' }), list_item('toolbox_order', 2, { r: true })],
    theirs: [moveOp(['toolbox_order', 0], ['toolbox_order', 2]), list_item('toolbox_order', 3, { i: 'theirs' })] as Ops,
    before: [add('toolbox_order', ['1', '2', '3'])],
    merged: [set('toolbox_order', ['mine', '3', '1', 'theirs'])],
  },
  'one costume: the other has only named it': {
    mine: [set('theatre/styles/cat style/url', 'mine')],
    theirs: [set('theatre/styles/cat style/name', 'theirs')],
    merged: [set('theatre/styles/cat style/url', 'mine'), set('theatre/styles/cat style/name', 'theirs')],
  },
  'one costume: I draw, and they move the centre of the sprite, which is that of all its costumes': {
    mine: [set('theatre/styles/cat style/url', 'mine'), set('theatre/styles/cat style/rotate_center', { x: 3, y: 1 })],
    theirs: [set('theatre/styles/cat style/rotate_center', { x: 11, y: 21 })],
    merged: [
      set('theatre/styles/cat style/url', 'mine'),
      set('theatre/styles/cat style/rotate_center', { x: 13, y: 21 }),
    ],
  },
  'one costume: what I have drawn has not been uploaded': {
    mine: [set('theatre/styles/cat style/url', '')],
    theirs: [set('theatre/styles/cat style/url', 'theirs')],
    merged: [set('theatre/styles/cat style/url', 'theirs')],
    lost: 'work',
  },
  'the last two costumes: each deletes one': {
    before: [
      add('theatre/styles/hat', { id: 'hat', url: 'hat' }),
      list_item('theatre/actors/cat/styles', 1, { i: 'hat' }),
    ],
    mine: [remove('theatre/styles/hat'), list_item('theatre/actors/cat/styles', 1, { r: true })],
    theirs: [remove('theatre/styles/cat style'), list_item('theatre/actors/cat/styles', 0, { r: true })],
    merged: [
      remove('theatre/styles/cat style'),
      list_item('theatre/actors/cat/styles', 0, { r: true }),
      set('theatre/actors/cat/current_style_id', 'hat'),
    ],
    lost: 'values',
  },
  'a costume that was left behind: they delete it, and I bring back the sprite that wears it': {
    before: [add('theatre/styles/hat', { id: 'hat', url: 'hat' })],
    mine: bring_back_owl,
    theirs: [remove('theatre/styles/hat')],
    merged: bring_back_owl,
  },
  'one list of the stage': {
    mine: [set('variables/list/value', ['1', 'mine'])],
    theirs: [set('variables/list/value', ['1', 'theirs'])],
    merged: [set('variables/list/value', ['1', 'theirs', 'mine'])],
  },
  'new sprites of one name': {
    mine: [set('theatre/actors/cat/name', 'Bird')],
    theirs: [set('theatre/actors/dog/name', 'Bird')],
    merged: [set('theatre/actors/cat/name', 'Bird(1)'), set('theatre/actors/dog/name', 'Bird')],
  },
  'new groups of one name': {
    mine: [add('theatre/groups/cat group/name', 'Pets')],
    theirs: [add('theatre/groups/dog group/name', 'Pets')],
    merged: [add('theatre/groups/cat group/name', 'Pets(1)'), add('theatre/groups/dog group/name', 'Pets')],
  },
  'backgrounds of one name': {
    mine: [set('theatre/scenes/a/name', 'Sky')],
    theirs: [set('theatre/scenes/b/name', 'Sky')],
    merged: [set('theatre/scenes/a/name', 'Sky(1)'), set('theatre/scenes/b/name', 'Sky')],
  },
  'the first models, of one name': {
    before: [remove('models')],
    mine: [add('models', { mine: { name: 'Runner' } })],
    theirs: [add('models', { theirs: { name: 'Runner' } })],
    merged: [add('models', { mine: { name: 'Runner2' }, theirs: { name: 'Runner' } })],
  },

  'a sprite that I delete, and they place': {
    mine: delete_cat,
    theirs: [set('theatre/actors/cat/x', 3)],
    merged: delete_cat,
  },
  'a sprite that I delete, and they build on': {
    mine: [...delete_cat, set('theatre/actors/dog/x', 2)],
    theirs: [add_block('cat', 'theirs')],
    merged: [add_block('cat', 'theirs'), set('theatre/actors/dog/x', 2)],
    lost: 'values',
  },
  'a sprite that they delete, and I draw': {
    mine: [set('theatre/styles/cat style/url', 'mine')],
    theirs: delete_cat,
    merged: [set('theatre/styles/cat style/url', 'mine')],
  },
  'a sprite that I delete, and whose sound they delete': {
    before: [play('cat', 'player', 'meow')],
    mine: delete_cat,
    theirs: [...delete_sound, set(`${blocks_of('cat')}/player/fields/audio`, '?')],
    merged: [...delete_cat, ...delete_sound],
  },
  'a scene that I delete, and into which they put a sprite': {
    mine: delete_scene('b', 1),
    theirs: [
      add('theatre/actors/bird', entity('bird', { scene: 'b', styles: [] })),
      add('theatre/groups/bird group', { ...group('bird'), scene: 'b' }),
      list_item('theatre/scenes/b/group_order', 0, { i: 'bird group' }),
    ],
    merged: [
      add('theatre/actors/bird', entity('bird', { scene: 'b', styles: [] })),
      add('theatre/groups/bird group', { ...group('bird'), scene: 'b' }),
      list_item('theatre/scenes/b/group_order', 0, { i: 'bird group' }),
    ],
    lost: 'values',
  },
  'the last two scenes, of which each deletes one': {
    mine: delete_scene('b', 1),
    theirs: [
      ...delete_scene('a', 0),
      ...delete_cat.slice(0, 3),
      remove('theatre/actors/dog'),
      remove('theatre/groups/dog group'),
    ],
    merged: [
      ...delete_scene('a', 0),
      ...delete_cat.slice(0, 3),
      remove('theatre/actors/dog'),
      remove('theatre/groups/dog group'),
    ],
    lost: 'values',
  },
  'a list that they delete, and I fill': {
    mine: [set('variables/list/value', ['1', 'mine'])],
    theirs: delete_list,
    merged: [set('variables/list/value', ['1', 'mine'])],
  },
  'a sprite that they delete, and whose own list I fill': {
    before: [add('variables/list/current_entity', 'cat')],
    mine: [set('variables/list/value', ['1', 'mine'])],
    theirs: [...delete_cat, ...delete_list],
    merged: [set('variables/list/value', ['1', 'mine'])],
  },
  'a sprite that they delete, and that I give a variable': {
    mine: [add('variables/wings', { id: 'wings', name: 'wings', current_entity: 'cat' })],
    theirs: delete_cat,
    merged: [add('variables/wings', { id: 'wings', name: 'wings', current_entity: 'cat' })],
  },
  'a piece of music that they delete, and I compose on': {
    mine: [['midimusic', 0, 1, 'data', { r: true, i: { inst: 'mine' } }]],
    theirs: delete_song,
    merged: [['midimusic', 0, 1, 'data', { r: true, i: { inst: 'mine' } }]],
  },

  'a sound that they delete, and I play': {
    before: [play('cat', 'player', 'meow')],
    mine: [play('dog', 'mine', 'meow'), add_block('cat', 'mine')],
    theirs: [...delete_sound, set(`${blocks_of('cat')}/player/fields/audio`, '?')],
    merged: [
      ...delete_sound,
      set(`${blocks_of('cat')}/player/fields/audio`, '?'),
      play('dog', 'mine', '?'),
      add_block('cat', 'mine'),
    ],
  },
  'a sprite that comes back, and is named elsewhere': {
    before: [add_block('dog', 'seeker', 'self_face_to', { sprite: 'cat' })],
    mine: [...delete_cat, set(`${blocks_of('dog')}/seeker/fields/sprite`, '?')],
    theirs: [add_block('cat', 'theirs')],
    merged: [add_block('cat', 'theirs')],
    lost: 'values',
  },

  'a message that all three add': {
    mine: [list_item('broadcasts/a', 1, { i: 'go' })],
    theirs: [list_item('broadcasts/a', 1, { i: 'go' }), list_item('broadcasts/a', 1, { i: 'go' })],
    merged: [list_item('broadcasts/a', 1, { i: 'go' }), list_item('broadcasts/a', 1, { i: 'go' })],
  },

  'new functions of one name: each calls their own': {
    mine: [define('cat', 'my function'), call('dog', 'my call')],
    theirs: [define('cat', 'their function'), call('cat', 'their call')],
    merged: [
      define('cat', 'their function'),
      call('cat', 'their call'),
      define('cat', 'my function', 'jump2'),
      call('dog', 'my call', 'jump2'),
    ],
  },
  'a function that I name anew, and they call': {
    before: [define('cat', 'function'), call('cat', 'call')],
    mine: [
      set(name_of('cat', 'function'), 'hop'),
      set(name_of('cat', 'call'), 'hop'),
      set(`${blocks_of('cat')}/call/mutation`, '<mutation name="hop"/>'),
    ],
    theirs: [call('dog', 'their call')],
    merged: [
      set(name_of('cat', 'function'), 'hop'),
      set(name_of('cat', 'call'), 'hop'),
      set(`${blocks_of('cat')}/call/mutation`, '<mutation name="hop"/>'),
      call('dog', 'their call', 'hop'),
    ],
  },
  'a function that they name anew, and I call': {
    before: [define('cat', 'function')],
    mine: [call('dog', 'my call')],
    theirs: [set(name_of('cat', 'function'), 'hop')],
    merged: [set(name_of('cat', 'function'), 'hop'), call('dog', 'my call', 'hop')],
  },
  'a function that they delete, and I call': {
    before: [define('cat', 'function')],
    mine: [call('dog', 'my call')],
    theirs: [remove(`${blocks_of('cat')}/function`)],
    merged: [remove(`${blocks_of('cat')}/function`), call('dog', 'my call', 'jump', { disabled: true })],
  },
  'a call that I delete, and whose function they replace by one of the same name': {
    before: [define('cat', 'function'), call('dog', 'call')],
    mine: [remove(`${blocks_of('dog')}/call`)],
    theirs: [remove(`${blocks_of('cat')}/function`), define('cat', 'their function')],
    merged: [
      remove(`${blocks_of('dog')}/call`),
      remove(`${blocks_of('cat')}/function`),
      define('cat', 'their function'),
    ],
  },
  'a function that they go on with, and I replace by one of the same name': {
    before: [define('cat', 'function')],
    mine: [remove(`${blocks_of('cat')}/function`), define('dog', 'my function'), call('dog', 'my call')],
    theirs: [
      add_block('cat', 'theirs'),
      add(`${scripts_of('cat')}/connections/function`, { theirs: { type: 'next' } }),
    ],
    merged: [
      add_block('cat', 'theirs'),
      add(`${scripts_of('cat')}/connections/function`, { theirs: { type: 'next' } }),
      define('dog', 'my function', 'jump2'),
      call('dog', 'my call', 'jump2'),
    ],
    lost: 'values',
  },
  'the name of a deleted function: I have its last call, and they give it to another': {
    mine: [call('dog', 'my call', 'jump', { disabled: true })],
    theirs: [define('cat', 'function')],
    merged: [define('cat', 'function'), call('dog', 'my call', 'jump2', { disabled: true })],
  },
  'the name of a deleted function: they have its last call, and I give it to another': {
    mine: [define('cat', 'function')],
    theirs: [call('dog', 'their call', 'jump', { disabled: true })],
    merged: [define('cat', 'function'), call('dog', 'their call', 'jump2', { disabled: true })],
  },
  'the name of a deleted function, whose call I give to another: not theirs, which I have not seen': {
    before: [call('dog', 'call', 'jump', { disabled: true })],
    mine: [define('cat', 'function'), set(`${blocks_of('dog')}/call/disabled`, null)],
    theirs: [call('cat', 'their call', 'jump', { disabled: true })],
    merged: [
      define('cat', 'function'),
      set(`${blocks_of('dog')}/call/disabled`, null),
      call('cat', 'their call', 'jump2', { disabled: true }),
    ],
  },
  'a function that I name anew and delete, and they go on with': {
    before: [define('cat', 'function'), call('dog', 'call', 'jump', { disabled: null })],
    mine: [
      remove(`${blocks_of('cat')}/function`),
      remove(`${blocks_of('dog')}/call`),
      call('dog', 'call', 'hop', { disabled: true }),
    ],
    theirs: [
      add(`${scripts_of('cat')}/connections/function`, { theirs: { type: 'next' } }),
      add_block('cat', 'theirs'),
    ],
    merged: [
      add(`${scripts_of('cat')}/connections/function`, { theirs: { type: 'next' } }),
      add_block('cat', 'theirs'),
    ],
    lost: 'values',
  },
  'a function that they name anew and delete, with a call of another that had its old name': {
    before: [define('cat', 'function'), call('dog', 'call', 'jump', { disabled: null })],
    mine: [add(`${scripts_of('cat')}/connections/function`, { mine: { type: 'next' } }), add_block('cat', 'mine')],
    theirs: [
      remove(`${blocks_of('cat')}/function`),
      remove(`${blocks_of('dog')}/call`),
      call('dog', 'call', 'hop', { disabled: true }),
      call('dog', 'their call', 'jump', { disabled: true }),
    ],
    merged: [
      call('dog', 'their call', 'jump2', { disabled: true }),
      add(`${scripts_of('cat')}/connections/function`, { mine: { type: 'next' } }),
      add_block('cat', 'mine'),
    ],
  },
  'a function that they call and delete, and I go on with: their call does not guess': {
    before: [define('cat', 'function')],
    mine: [add(`${scripts_of('cat')}/connections/function`, { mine: { type: 'next' } }), add_block('cat', 'mine')],
    theirs: [remove(`${blocks_of('cat')}/function`), call('dog', 'their call', 'jump', { disabled: true })],
    merged: [
      add(`${scripts_of('cat')}/connections/function`, { mine: { type: 'next' } }),
      add_block('cat', 'mine'),
      call('dog', 'their call', 'jump2', { disabled: true }),
    ],
  },
  'a function that they delete, a menu names, and I go on with': {
    before: [define('cat', 'function'), add_block('dog', 'menu', 'procedures_dropdown', { procedure_name: 'jump' })],
    mine: [add(`${scripts_of('cat')}/connections/function`, { mine: { type: 'next' } }), add_block('cat', 'mine')],
    theirs: [remove(`${blocks_of('cat')}/function`)],
    merged: [add(`${scripts_of('cat')}/connections/function`, { mine: { type: 'next' } }), add_block('cat', 'mine')],
  },
  'a menu that names a deleted function, which had the earlier name of another': {
    before: [define('cat', 'function')],
    mine: [add_block('cat', 'mine')],
    theirs: [
      set(name_of('cat', 'function'), 'hop'),
      add_block('dog', 'menu', 'procedures_dropdown', { procedure_name: 'jump' }),
    ],
    merged: [
      set(name_of('cat', 'function'), 'hop'),
      add_block('dog', 'menu', 'procedures_dropdown', { procedure_name: 'jump' }),
      add_block('cat', 'mine'),
    ],
  },
};

/** What a call keeps for itself, and the two ways to write that it has no argument, say nothing to a user. */
const without_ids = <T>(value: T): T =>
  JSON.parse(
    JSON.stringify(value)
      .replace(/ (id|function|was|spare|for)=\\"[^"]*\\"(?=[^<]*>)/g, '')
      .replace(/(<mutation[^<>]*)><\/mutation>/g, '$1/>'),
  );

test.each(Object.entries(cases))('%s', (_, { before = [], mine, theirs, merged, lost = 'nothing' }) => {
  const old = apply_ops(base, before);
  const result = merge(old, apply_ops(old, mine), apply_ops(old, theirs));
  expect(without_ids(result.merged)).toEqual(without_ids(apply_ops(old, merged.filter(is_lasting))));
  expect(result.lost).toBe(lost);
});

test('whoever only looks at something else changes no call of a friend', () => {
  const old = apply_ops(base, [define('cat', 'function'), call('dog', 'call')]);
  const theirs = apply_ops(old, [
    set(name_of('cat', 'function'), 'leap'),
    remove(`${blocks_of('dog')}/call`),
    call('dog', 'call', 'hop', { disabled: true }),
  ]);
  const extra = { current_drag: '' as const, current_toolbox: 'events', user_state: {} };
  const looking = { ...old, extra };
  const merged = { ...theirs, extra };
  expect(merge(old, looking, theirs)).toEqual({ merged, lost: 'nothing' });
  expect(merge(old, theirs, looking)).toEqual({ merged, lost: 'nothing' });
});

const input = (input_name: string) => ({ type: 'input', input_name });
const give_parameter = (actor: string): Ops => [
  add_block(actor, 'parameter', 'procedures_2_stable_parameter', { param_name: 'far' }),
  set(`${blocks_of(actor)}/function/mutation`, '<mutation><arg name="far"/></mutation>'),
  add(`${scripts_of(actor)}/connections/function`, { parameter: input('PARAMS0') }),
];
/** With a block in the place of its only argument. */
const fill_call = (actor: string): Ops => [
  set(
    `${blocks_of(actor)}/call/mutation`,
    '<mutation name="jump"><procedures_2_parameter_shadow name="far" value="0"/></mutation>',
  ),
  add_block(actor, 'argument', 'math_number', { NUM: '5' }, { parent_id: 'call' }),
  add(`${scripts_of(actor)}/connections/call`, { argument: input('ARG0') }),
];

test.each([
  ['I add the call', true, 'dog'],
  ['they add the call', false, 'dog'],
  ['I add the call beside it', true, 'cat'],
  ['they add the call beside it', false, 'cat'],
])('a call has the parameter that its function gets meanwhile when %s', (_, is_mine, caller) => {
  const old = apply_ops(base, [define('cat', 'function')]);
  const with_call = apply_ops(old, [call(caller, 'call')]);
  const with_parameter = apply_ops(old, give_parameter('cat'));
  const { merged } = is_mine ? merge(old, with_call, with_parameter) : merge(old, with_parameter, with_call);
  const { blocks: merged_blocks, connections } = merged.theatre.actors[caller]?.block_data_json ?? {};
  expect(without_ids(merged_blocks?.call?.mutation)).toBe(
    '<mutation name="jump"><procedures_2_parameter_shadow name="far" value="0"/></mutation>',
  );
  const [[argument = '', connection] = []] = Object.entries(connections?.call ?? {});
  expect(connection).toMatchObject({ input_name: 'ARG0' });
  expect(merged_blocks?.[argument]).toMatchObject({ fields: { NUM: '0' }, is_shadow: true, parent_id: 'call' });
});

const build_inside = [
  add_block('cat', 'step'),
  add(`${scripts_of('cat')}/connections/function`, { step: input('STACK') }),
];
const take_parameter = [remove(`${blocks_of('cat')}/parameter`), remove(`${scripts_of('cat')}/connections/function`)];

test.each<[string, Pick<Case, 'mine' | 'theirs'> & { before?: Ops }]>([
  [
    'I call the function as they take the parameter away',
    { before: give_parameter('cat'), mine: [call('dog', 'call'), ...fill_call('dog')], theirs: take_parameter },
  ],
  [
    'they call the function as I take the parameter away',
    { before: give_parameter('cat'), mine: take_parameter, theirs: [call('dog', 'call'), ...fill_call('dog')] },
  ],
  [
    'my parameter gives way to what they build in the function',
    { before: [call('dog', 'call')], mine: [...give_parameter('cat'), ...fill_call('dog')], theirs: build_inside },
  ],
  [
    'the same happens after the call has reached them',
    { before: [call('dog', 'call'), ...fill_call('dog')], mine: give_parameter('cat'), theirs: build_inside },
  ],
  [
    'half of my edit has reached them, and they change the other half',
    {
      before: [...give_parameter('cat'), call('dog', 'call'), ...fill_call('dog')],
      mine: [
        ...take_parameter,
        set(`${blocks_of('dog')}/call/mutation`, '<mutation name="jump"></mutation>'),
        set(`${blocks_of('dog')}/argument/parent_id`, null),
        remove(`${scripts_of('dog')}/connections/call/argument`),
      ],
      theirs: [...take_parameter, add(`${blocks_of('dog')}/argument/collapsed`, true)],
    },
  ],
])('a call has no argument left over when %s; a block in its place is set free', (_, { before = [], mine, theirs }) => {
  const old = apply_ops(base, [define('cat', 'function'), ...before]);
  const { blocks, connections } =
    merge(old, apply_ops(old, mine), apply_ops(old, theirs)).merged.theatre.actors.dog?.block_data_json ?? {};
  expect([without_ids(blocks?.call?.mutation), connections?.call ?? {}]).toEqual(['<mutation name="jump"/>', {}]);
  expect(blocks?.argument).toMatchObject({ fields: { NUM: '5' }, parent_id: null });
});

test.each<[string, Ops, Ops]>([
  ['gets a parameter', [], give_parameter('cat')],
  ['loses a parameter', give_parameter('cat'), take_parameter],
])('what one builds below a call stays when its function %s meanwhile', (_, before, change) => {
  const old = apply_ops(base, [define('cat', 'function'), ...before, call('dog', 'call')]);
  const built = apply_ops(old, [
    add_block('dog', 'step'),
    add(`${scripts_of('dog')}/connections/call`, { step: { type: 'next' } }),
  ]);
  const changed = apply_ops(old, change);
  for (const { merged, lost } of [merge(old, built, changed), merge(old, changed, built)]) {
    const { connections } = merged.theatre.actors.dog?.block_data_json ?? {};
    expect([lost, connections?.call?.step]).toEqual(['nothing', { type: 'next' }]);
    expect(Object.keys(connections?.call ?? {})).toHaveLength(before.length === 0 ? 2 : 1);
  }
});

const follow_functions = (doc: ProjectDocument) =>
  map_scripts(doc, (scripts) => {
    const { procedures } = find_procedures(doc.theatre.actors.cat?.block_data_json ?? scripts);
    return with_functions(scripts, index_functions(procedures));
  });

test('what one builds below a call and types there stays when its parameter is away for a moment', () => {
  const called = follow_functions(
    apply_ops(base, [define('cat', 'function'), ...give_parameter('cat'), call('dog', 'call')]),
  );
  // As it is when the page has made the number.
  const old: ProjectDocument = JSON.parse(JSON.stringify(called).replaceAll('call_far', 'argument'));
  const built = apply_ops(old, [
    set(`${blocks_of('dog')}/argument/fields/NUM`, '7'),
    add_block('dog', 'step'),
    add(`${scripts_of('dog')}/connections/call/step`, { type: 'next' }),
  ]);
  const returned = [take_parameter, give_parameter('cat')].reduce(
    (doc, ops) => follow_functions(apply_ops(doc, ops)),
    old,
  );
  for (const { merged, lost } of [merge(old, built, returned), merge(old, returned, built)]) {
    const { blocks = {}, connections = {} } = merged.theatre.actors.dog?.block_data_json ?? {};
    const [argument = '', ...others] = Object.keys(connections.call ?? {}).filter((id) => id !== 'step');
    expect([lost, others, blocks[argument]?.fields.NUM]).toEqual(['nothing', [], '7']);
    expect([connections.call?.step, Object.keys(blocks).length]).toEqual([
      { type: 'next' },
      Object.keys(built.theatre.actors.dog?.block_data_json.blocks ?? {}).length,
    ]);
  }
});

test('what I build below a call stays when they type a value for the parameter that I take away', () => {
  const typed = `${blocks_of('dog')}/argument`;
  const old = apply_ops(base, [
    define('cat', 'function'),
    ...give_parameter('cat'),
    call('dog', 'call'),
    ...fill_call('dog'),
    add(`${typed}/is_shadow`, true),
  ]);
  const mine = apply_ops(old, [
    ...take_parameter,
    set(`${blocks_of('cat')}/function/mutation`, ''),
    set(`${blocks_of('dog')}/call/mutation`, '<mutation name="jump"></mutation>'),
    remove(typed),
    add_block('dog', 'step'),
    set(`${scripts_of('dog')}/connections/call`, { step: { type: 'next' } }),
  ]);
  const theirs = apply_ops(old, [set(`${typed}/fields/NUM`, '7')]);
  expect(without_ids(merge(old, mine, theirs))).toEqual(without_ids({ merged: mine, lost: 'nothing' }));
});

test('a call that comes back with its sprite has the parameter that its function has got since', () => {
  const old = apply_ops(base, [define('dog', 'function'), call('cat', 'call')]);
  const with_parameter = apply_ops(old, [...delete_cat, ...give_parameter('dog')]);
  const { merged } = merge(old, apply_ops(old, [add_block('cat', 'mine')]), with_parameter);
  expect(merged.theatre.actors.cat?.block_data_json.connections.call).toMatchObject({
    call_far: { input_name: 'ARG0' },
  });
});

test('new sprites that two put in the middle of the stage do not hide each other', () => {
  const old = { ...base, size: { width: 620, height: 900 } };
  const with_new = (id: string) =>
    apply_ops(old, [add(`theatre/actors/${id}`, { ...entity(id, { scene: 'a' }), x: 0, y: 0 } as unknown as Doc)]);
  const { owl, cow } = merge(old, with_new('owl'), with_new('cow')).merged.theatre.actors;
  expect([cow, owl]).toMatchObject([
    { x: 0, y: 0 },
    { x: 180, y: 0 },
  ]);
});

test.each(['actors/cat', 'scenes/a'])('of an image of %s that both draw on, both versions stay', (owner) => {
  const path = `theatre/styles/${owner.split('/')[1]} style/url`;
  const { merged, lost } = merge(base, apply_ops(base, [set(path, 'mine')]), apply_ops(base, [set(path, 'theirs')]));
  const { actors, scenes, styles } = merged.theatre;
  const drawn = { ...actors, ...scenes }[owner.split('/')[1] ?? '']?.styles ?? [];
  expect(drawn.map((id) => styles[id]?.url)).toEqual(['theirs', 'mine']);
  expect(lost).toBe('nothing');
});

test('of a piece of music that both compose on, both versions stay', () => {
  const compose = (inst: string) => apply_ops(base, [['midimusic', 0, 1, 'data', { r: true, i: { inst } }]]);
  const { merged, lost } = merge(base, compose('mine'), compose('theirs'));
  expect(merged.midimusic.map(([, { name, data }]) => [name, data.inst])).toEqual([
    ['song', 'theirs'],
    ['song-1', 'mine'],
  ]);
  expect(merged.midi_order).toEqual(merged.midimusic.map(([id]) => id));
  expect(lost).toBe('nothing');
});
