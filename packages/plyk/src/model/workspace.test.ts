/*
 * Drives live workspaces from the outside: scripts go in as stored JSON or XML, are edited by
 * connecting, typing, collapsing or unplugging, and are then compared with the JSON written back
 * or with what the blocks report. Two complete scripts and a helper that fills in block records
 * supply much of the data. Tests that need a workspace make their own, so no edit carries over
 * from one to the next; the block types are defined once, before the first test runs.
 */
import { setFlagsFromString } from 'node:v8';
import { runInNewContext } from 'node:vm';
import { beforeAll, expect, test, vi } from 'vitest';
import { events } from '../change/event_service.ts';
import { CreateEvent, MoveEvent } from '../change/events.ts';
import type { BlockDataJson, BlockRecord } from '../stored/block_data.ts';
import { json } from '../stored/json.ts';
import { xml } from '../stored/xml.ts';
import { define_test_blocks, reread } from '../utils/test_support.ts';
import { Workspace } from './workspace.ts';

beforeAll(define_test_blocks);

/**
 * Fills in a whole stored block, so that a script spells out just what differs; rest is spread
 * last and wins over the defaults. Without it, is_output and parent_id stay null, as they do
 * throughout the scene script.
 */
const record = (type: string, id: string, rest: Partial<BlockRecord> = {}): BlockRecord => ({
  type,
  id,
  is_shadow: false,
  collapsed: null,
  disabled: null,
  deletable: true,
  movable: true,
  editable: true,
  visible: 'visible',
  location: [0, 0],
  shadows: {},
  fields: {},
  field_constraints: {},
  field_extra_attr: {},
  comment: null,
  mutation: '',
  is_output: null,
  parent_id: null,
  ...rest,
});

/**
 * The bounds are open here, whatever the record of the same shadow says. In the actor script the
 * record has a minimum of 0, and that one counts once the shadow is live, as the reporter test
 * shows.
 */
const number_shadow = (id: string, value: string) =>
  `<shadow type='math_number' id='${id}' visible='visible'><field constraints='-Infinity,Infinity,0,' name='NUM'>${value}</field></shadow>`;

/**
 * A click hat, a loop below it, a move block in the loop's DO and a number shadow in its steps.
 * Connections run from parent id to child id to the place in the parent. The live shadow is stored
 * twice, as a record of its own and as XML text with its parent, and both must carry the same id
 * and value.
 */
const scene_script: BlockDataJson = {
  blocks: {
    '2PhDGtFYwpJ8KCMhUzWC': record('math_number', '2PhDGtFYwpJ8KCMhUzWC', {
      is_shadow: true,
      deletable: false,
      fields: { NUM: '-2' },
      field_constraints: { NUM: { min: 'null', max: 'null', precision: '0', mod: null } },
    }),
    '5cfmmqKPlArcr0Glixc6': record('self_go_forward', '5cfmmqKPlArcr0Glixc6', {
      shadows: { steps: number_shadow('2PhDGtFYwpJ8KCMhUzWC', '-2') },
    }),
    '7BwQo7AgC972R2huRkk9': record('repeat_forever', '7BwQo7AgC972R2huRkk9'),
    JYze0SFUKJjhSRih6aP2: record('start_on_click', 'JYze0SFUKJjhSRih6aP2', { location: [-178, 130] }),
  },
  connections: {
    JYze0SFUKJjhSRih6aP2: { '7BwQo7AgC972R2huRkk9': { type: 'next' } },
    '7BwQo7AgC972R2huRkk9': { '5cfmmqKPlArcr0Glixc6': { type: 'input', input_type: 'statement', input_name: 'DO' } },
    '5cfmmqKPlArcr0Glixc6': { '2PhDGtFYwpJ8KCMhUzWC': { type: 'input', input_type: 'value', input_name: 'steps' } },
    '2PhDGtFYwpJ8KCMhUzWC': {},
  },
  comments: {},
};

/**
 * The hat holds a loop, whose DO holds a look change followed by a wait of 0.2. Unlike in the
 * scene script, is_output is filled in, and parent_id repeats for each block below the hat what
 * connections says.
 */
const actor_script: BlockDataJson = {
  blocks: {
    bDzm26OLitVn7CGUHZw7: record('start_on_click', 'bDzm26OLitVn7CGUHZw7', { location: [0, 90], is_output: false }),
    Zuq0nFAYw1H8CqDR2QCB: record('self_prev_next_style', 'Zuq0nFAYw1H8CqDR2QCB', {
      fields: { prev_or_next: 'next' },
      is_output: false,
      parent_id: 'kJJEN5ZDDCwl75CiTK0v',
    }),
    lorR4bUDaQIpVoGk6O8c: record('math_number', 'lorR4bUDaQIpVoGk6O8c', {
      is_shadow: true,
      deletable: false,
      fields: { NUM: '0.2' },
      field_constraints: { NUM: { min: '0', max: 'null', precision: '0', mod: null } },
      is_output: true,
      parent_id: '1A7LUWie502hO2zsV0BG',
    }),
    '1A7LUWie502hO2zsV0BG': record('wait', '1A7LUWie502hO2zsV0BG', {
      shadows: { time: number_shadow('lorR4bUDaQIpVoGk6O8c', '0.2') },
      is_output: false,
      parent_id: 'Zuq0nFAYw1H8CqDR2QCB',
    }),
    kJJEN5ZDDCwl75CiTK0v: record('repeat_forever', 'kJJEN5ZDDCwl75CiTK0v', {
      shadows: { DO: '' },
      is_output: false,
      parent_id: 'bDzm26OLitVn7CGUHZw7',
    }),
  },
  connections: {
    bDzm26OLitVn7CGUHZw7: { kJJEN5ZDDCwl75CiTK0v: { type: 'next' } },
    kJJEN5ZDDCwl75CiTK0v: { Zuq0nFAYw1H8CqDR2QCB: { type: 'input', input_type: 'statement', input_name: 'DO' } },
    Zuq0nFAYw1H8CqDR2QCB: { '1A7LUWie502hO2zsV0BG': { type: 'next' } },
    '1A7LUWie502hO2zsV0BG': { lorR4bUDaQIpVoGk6O8c: { type: 'input', input_type: 'value', input_name: 'time' } },
    lorR4bUDaQIpVoGk6O8c: {},
  },
  comments: {},
};

test('stored scripts come back as they were written', () => {
  for (const script of [scene_script, actor_script]) {
    const workspace = new Workspace();
    json.json_to_workspace(script, workspace);
    // Loading must not disturb the form of the data: nulls stay null, and the shadow text keeps
    // its open bounds although the record beside it is stricter.
    expect(json.workspace_to_json(workspace)).toEqual(script);
  }
  // And what the live blocks themselves say: only the older spellings of the scene script are renewed.
  const workspace = new Workspace();
  json.json_to_workspace(actor_script, workspace);
  expect(reread(workspace)).toEqual(actor_script);
});

test('a block put into a loop is stored there, and one undo and one redo take it out and in', () => {
  const workspace = new Workspace();
  const loop = workspace.new_block('repeat_forever');
  const before = json.workspace_to_json(workspace);
  // Hides the imported events service within this test.
  const events: unknown[] = [];
  workspace.add_change_listener((event) => events.push(event));
  // One change around both calls makes creation and move a single undo step; it hands back what
  // the callback returns, here the new id.
  const step = workspace.change(() => {
    const made = workspace.new_block('self_go_forward');
    loop.get_input('DO')?.connection?.connect(made.previous_connection ?? expect.fail('no plug'));
    return made.id;
  });
  const after = json.workspace_to_json(workspace);
  expect(after.connections[loop.id]).toEqual({ [step]: { type: 'input', input_type: 'statement', input_name: 'DO' } });
  // Exactly two events, the creation first, since the move speaks of a block that must exist by
  // then.
  expect(events).toEqual([expect.any(CreateEvent), expect.any(MoveEvent)]);
  expect((events[1] as MoveEvent).get_new_loc()).toEqual({ parent_id: loop.id, input_name: 'DO' });

  workspace.undo();
  // The loop was there before the change, so one undo must leave it standing and empty.
  expect(json.workspace_to_json(workspace)).toEqual(before);
  workspace.undo(true);
  // Equality includes the ids, so redo has to bring back the same block and not a fresh copy.
  expect(json.workspace_to_json(workspace)).toEqual(after);
  expect(reread(workspace)).toEqual(after);
});

test('a reporter covers the number in its slot and gives it back, with its last value, when pulled out', () => {
  const workspace = new Workspace();
  json.json_to_workspace(actor_script, workspace);
  const wait = workspace.get_block_by_id('1A7LUWie502hO2zsV0BG');
  const socket = wait?.get_input('time')?.connection ?? expect.fail('no socket');
  // Typed before the reporter arrives, so the text that the parent keeps has to be written anew: 7
  // in place of 0.2.
  socket.targetBlock()?.set_field_value('NUM', '7');
  const sum = workspace.new_block('math_arithmetic');
  const deleted: string[] = [];
  workspace.add_event_listener('delete', (event) => deleted.push(event.get_block_id() ?? ''));

  // Connecting vacates the socket first: the shadow's text is saved, the live shadow disposed, and
  // then the reporter is linked.
  socket.connect(sum.output_connection ?? expect.fail('no plug'));
  expect(workspace.get_block_by_id('lorR4bUDaQIpVoGk6O8c')).toBeNull();
  // The minimum of 0 shows that this text was written from the live shadow; the stored one began
  // with -Infinity.
  expect(json.workspace_to_json(workspace).blocks['1A7LUWie502hO2zsV0BG']?.shadows.time).toBe(
    "<shadow type='math_number' id='lorR4bUDaQIpVoGk6O8c' visible='visible'><field constraints='0,Infinity,0,' name='NUM'>7</field></shadow>",
  );

  // The shadow is built again from the saved text, hence with its former id, value and bounds.
  sum.unplug();
  expect(json.workspace_to_json(workspace).blocks.lorR4bUDaQIpVoGk6O8c).toMatchObject({
    is_shadow: true,
    deletable: false,
    fields: { NUM: '7' },
    field_constraints: { NUM: { min: '0', max: 'null', precision: '0', mod: null } },
    parent_id: '1A7LUWie502hO2zsV0BG',
  });
  // A shadow that steps aside and returns is not announced as a deletion.
  expect(deleted).toEqual([]);
});

/**
 * One entry of connections, a child in a value input. The const assertion keeps the literal types
 * that the stored form asks for.
 */
const hang = (child: string, input_name = 'A') => ({
  [child]: { type: 'input', input_type: 'value', input_name } as const,
});

// Each row has a label, the data and a pattern for the message. In the long chain b0 holds b1 and
// so on to b1000; the message names b501, which has the 501 blocks b0 to b500 around it. Two
// spread entries with the same input name put b and c into one socket. In the last row the shadow
// of a is well formed, so the message has to name b.
test.each<[string, BlockDataJson, RegExp]>([
  [
    'an unknown type',
    { blocks: { a: record('math_arithmetic', 'a'), b: record('from_the_future', 'b') }, connections: {}, comments: {} },
    /Block b .*from_the_future/,
  ],
  [
    'a missing child',
    { blocks: { a: record('math_arithmetic', 'a') }, connections: { a: hang('gone') }, comments: {} },
    /a \(math_arithmetic\).*gone/,
  ],
  [
    'a circle',
    {
      blocks: { a: record('math_arithmetic', 'a'), b: record('math_arithmetic', 'b') },
      connections: { a: hang('b'), b: hang('a') },
      comments: {},
    },
    /inside itself/,
  ],
  [
    'a block inside a thousand others',
    {
      blocks: Object.fromEntries(Array.from({ length: 1001 }, (_, i) => [`b${i}`, record('math_arithmetic', `b${i}`)])),
      connections: Object.fromEntries(Array.from({ length: 1000 }, (_, i) => [`b${i}`, hang(`b${i + 1}`)])),
      comments: {},
    },
    /b501 .*too many/,
  ],
  [
    'two blocks in one place',
    {
      blocks: {
        a: record('math_arithmetic', 'a'),
        b: record('math_arithmetic', 'b'),
        c: record('math_arithmetic', 'c'),
      },
      connections: { a: { ...hang('b'), ...hang('c') } },
      comments: {},
    },
    /a \(math_arithmetic\) has two blocks in input "A"/,
  ],
  [
    'a shadow that is no XML',
    {
      blocks: {
        a: record('wait', 'a', { shadows: { time: number_shadow('c', '1') } }),
        b: record('wait', 'b', { shadows: { time: '<shadow' } }),
      },
      connections: {},
      comments: {},
    },
    /b \(wait\).*Malformed XML/,
  ],
])('data with %s is refused and names the block', (_fault, data, message) => {
  const workspace = new Workspace();
  // Loaded first, so that the last line can show that refused data leaves the former script as it
  // was.
  json.json_to_workspace(scene_script, workspace);
  expect(() => json.json_to_workspace(data, workspace)).toThrow(message);
  expect(json.workspace_to_json(workspace)).toEqual(scene_script);
});

test('new ids go wherever the old ones stand, but not into what a child has typed', () => {
  // Looks like an attribute but is typed text, which a plain search and replace over the XML would
  // damage.
  const typed = ' id="covered" ';
  const data: BlockDataJson = {
    blocks: {
      shown: record('wait', 'shown', {
        mutation: '<mutation time="covered"/>',
        shadows: { time: `<shadow type="text" id="covered"><field name="TEXT">${typed}</field></shadow>` },
      }),
    },
    connections: {},
    comments: {},
  };
  const [renewed] = Object.values(json.reset_element_ids(data).blocks);
  // The mutation refers to the shadow by id, so the new id found here is the one that the shadow
  // must carry too.
  const [, covered = ''] = /time="(\w{20})"/.exec(renewed?.mutation ?? '') ?? [];
  expect(renewed?.id).toMatch(/^\w{20}$/);
  // With a string pattern, replace changes the first match alone: the id attribute is renewed, the
  // typed text after it stays.
  expect(renewed?.shadows.time).toBe(data.blocks.shown?.shadows.time?.replace('covered', covered));
});

test('XML that cannot be built is refused whole', () => {
  const workspace = new Workspace();
  const known = "<block type='wait'/>";
  // The closing tag is absent, so parsing fails before a workspace is involved.
  expect(() => xml.text_to_dom(`<xml>${known}`)).toThrow(/Malformed XML/);
  // The first has a type that is not defined, the second two blocks side by side in one statement
  // input, where the second should hang below the first.
  for (const [bad, message] of [
    ["<block type='from_the_future' id='b'/>", /from_the_future.*b/],
    [`<block type='repeat_forever' id='b'><statement name='DO'>${known}${known}</statement></block>`, /b .*"DO"/],
  ] as const) {
    expect(() => xml.dom_to_workspace(xml.text_to_dom(`<xml>${known}${bad}</xml>`), workspace)).toThrow(message);
    // The good block ahead of the bad one must not be left behind either.
    expect(workspace.get_all_blocks()).toEqual([]);
  }
});

test('stored values are kept as they stand, typed ones are corrected', () => {
  const workspace = new Workspace();
  const text = "<block type='math_number'><field name='NUM' constraints='-180,180,5,true'>9000 apples</field></block>";
  const field = xml.dom_to_block(xml.text_to_dom(text), workspace).get_field('NUM') ?? expect.fail('no field');
  expect(field.get_value()).toBe('9000 apples');
  // The order matters, as the last entry leans on the one before. 190 less a turn of 360 is -170;
  // -181 comes round to the upper end, 180; 7 goes to the nearest multiple of 5; 1e3 less three
  // turns is -80; x is no number, so -80 stays.
  const typed = ['190', '-181', '7', '1e3', 'x'].map((value) => {
    field.set_value(value);
    return field.get_value();
  });
  expect(typed).toEqual(['-170', '180', '5', '-80', '-80']);
});

test('an edit that is taken back leaves nothing to undo, however the element was written', () => {
  const workspace = new Workspace();
  const text =
    '<block type="wait"><value name="time"><shadow type="math_number"><field name="NUM">5</field></shadow></value></block>';
  const wait = xml.dom_to_block(xml.text_to_dom(text), workspace);
  // Takes the loading off the stack, so that whatever is found there at the end comes from the
  // typing.
  workspace.clear_undo();
  // From 5 to 6 and back: the two edits cancel out. The shadow was read without id or constraints,
  // so its first text need not match one written later, and that difference must not count as an
  // edit.
  for (const value of ['6', '5']) {
    events.in_group('typing', () => wait.get_input_target_block('time')?.set_field_value('NUM', value));
  }
  expect(workspace.get_undo_stack()).toEqual([]);
});

test('a collapsed block says what is inside it, also after loading', () => {
  const workspace = new Workspace();
  json.json_to_workspace(actor_script, workspace);
  workspace.get_block_by_id('1A7LUWie502hO2zsV0BG')?.set_collapsed(true);
  const copy = new Workspace();
  json.json_to_workspace(json.workspace_to_json(workspace), copy);
  // The text is read from the hidden inputs, labels and shadow number alike; describe_inputs skips
  // the input that stands in for them, or the content would be said twice.
  expect(copy.get_block_by_id('1A7LUWie502hO2zsV0BG')?.to_string()).toBe('wait 0.2 secs');
});

test('what a teacher has hidden once is seen like the script that it is in, also when it is taken out', () => {
  const workspace = new Workspace();
  const hidden = "<block type='wait' id='hidden' visible='translucent'/>";
  const loop = `<block type='repeat_forever'><statement name='DO'>${hidden}</statement></block>`;
  const script = xml.dom_to_block(xml.text_to_dom(loop), workspace);
  workspace.get_block_by_id('hidden')?.unplug();
  // A freed block takes the visibility of the root it hung under, read before the tie is cut; so
  // translucent gives way to visible.
  expect(workspace.get_top_blocks().map(({ visible }) => visible)).toEqual(['visible', 'visible']);
  script.dispose();
  // The first undo brings the script back, the second puts the block into the loop again, and with
  // that its own translucent returns.
  workspace.undo();
  workspace.undo();
  expect(workspace.get_block_by_id('hidden')?.visible).toBe('translucent');
});

test('a workspace that is gone leaves nothing in memory', async () => {
  setFlagsFromString('--expose-gc');
  // The flag acts on contexts made after it was set, so gc is fetched from a new one.
  const collect_garbage = runInNewContext('gc') as () => void;
  // A function of its own, so that no local variable still holds the workspace once it has
  // returned.
  const use_and_leave = () => {
    const workspace = new Workspace();
    xml.dom_to_block(xml.text_to_dom('<block type="math_number"/>'), workspace);
    workspace.dispose();
    return new WeakRef(workspace);
  };
  const left = use_and_leave();
  // Tried repeatedly, because a WeakRef keeps its target alive until the running job ends.
  await vi.waitFor(() => {
    collect_garbage();
    // Compares first and hands over a boolean; given the workspace itself, a failed expectation
    // could hold on to it.
    expect(left.deref() === undefined).toBe(true);
  });
});
