import type { BlockReference, Sb3Block, Sb3Target } from '../sb3_project.ts';
import { look_up } from '../scratch_values.ts';
import { block, condition, stack_xml, type Written } from './block_xml.ts';
import { control_converters, event_converters } from './control.ts';
import { data_converters } from './data.ts';
import { looks_converters, pen_converters } from './looks.ts';
import { motion_converters } from './motion.ts';
import { operator_converters } from './operators.ts';
import { height_of, place_scripts, type Script } from './place_scripts.ts';
import { procedure_converters, read_procedure_signatures } from './procedures.ts';
import { camera_converters, sensing_converters } from './sensing.ts';
import { sound_converters } from './sound.ts';
import { type Conversion, type Converters, resolve, SourceBlock, type TargetScope } from './source_block.ts';

export const scratch_block_converters: Converters = {
  ...control_converters,
  ...event_converters,
  ...data_converters,
  ...looks_converters,
  ...pen_converters,
  ...motion_converters,
  ...operator_converters,
  ...procedure_converters,
  ...sensing_converters,
  ...camera_converters,
  ...sound_converters,
};

/** Blocks are at most so many times as large here as in Scratch. Scripts get as much more room. */
const GROWTH = 1.5;

/** Opening a sprite builds all its blocks at once. A project of 6,000 is a large one. */
const MOST_BLOCKS = 20_000;

/** The placeholder keeps the block's place; what was inside the block becomes a script of its own. */
function make_incompatible(source: SourceBlock, is_statement: boolean): Written {
  for (const name of Object.keys(source.record.inputs ?? {})) {
    const inside = name.startsWith('SUBSTACK') ? source.substack(name) : [source.reporter(name) ?? []].flat();
    source.conversion.set_aside(inside);
  }
  return block(is_statement ? 'incompatible_block' : 'incompatible_output_block');
}

const BLUE_PEN = block('self_set_pen_color', { color: '#0000ff' });

/** A new pen is blue in Scratch. Here it is black, which has no hue to change, and each clone gets a new one. */
function first_pen_scripts(blocks: Sb3Target['blocks']): Written[][] {
  const opcodes = new Set(Object.keys(blocks).map((id) => resolve(blocks, id)?.opcode));
  if (!opcodes.has('pen_penDown') || opcodes.has('pen_setPenColorToColor')) return [];
  const start = [block('start_on_click'), BLUE_PEN];
  return opcodes.has('control_start_as_clone') ? [[block('start_as_a_mirror', { DO: [BLUE_PEN] })], start] : [start];
}

/** Scratch passes over these when their sprite has been deleted. Here they would end the program. */
const SPRITE_MENUS = { motion_goto: 'TO', motion_pointtowards: 'TOWARDS', control_create_clone_of: 'CLONE_OPTION' };

/** The scripts of one target as block XML. */
export function convert_scratch_blocks(blocks: Sb3Target['blocks'], scope: TargetScope): string {
  const scripts: Script[] = [];
  const aside: Written[][] = [];
  const taken = new Set<Sb3Block>();

  /** Gives each block once, so that a damaged file cannot make a script run in a circle. */
  function take(reference: BlockReference | undefined) {
    const record = resolve(blocks, reference);
    if (!record || record.shadow || taken.has(record)) return undefined;
    if (taken.size === MOST_BLOCKS || scope.room.blocks === 0) return void scope.on_full();
    scope.room.blocks -= 1;
    taken.add(record);
    return record;
  }

  function convert(record: Sb3Block, is_statement: boolean) {
    const source = new SourceBlock(record, conversion);
    const written = look_up(scratch_block_converters, record.opcode)?.(source);
    if (!written) return make_incompatible(source, is_statement);
    const sprite = source.literal(look_up(SPRITE_MENUS, record.opcode) ?? '');
    // Its other entries are written so: "_mouse_".
    const is_there = !sprite || sprite.startsWith('_') || scope.actor_ids.has(sprite);
    return is_there ? written : block('controls_if', { IF0: condition(), DO0: [written] });
  }

  const conversion: Conversion = {
    blocks,
    scope,
    signatures: read_procedure_signatures(blocks, scope.procedure_names),
    stack(first) {
      const written: Written[] = [];
      for (let record = take(first); record; record = take(record.next)) {
        written.push(convert(record, !record.topLevel || Boolean(record.next)));
      }
      return written;
    },
    reporter(reference) {
      const record = take(reference);
      return record && convert(record, false);
    },
    set_aside(written) {
      if (written.length > 0) aside.push(written);
    },
  };

  for (const id of Object.keys(blocks)) {
    const record = resolve(blocks, id);
    if (!record?.topLevel) continue;
    conversion.procedure = undefined;
    const stack = conversion.stack(id);
    if (stack.length > 0) scripts.push({ stack, x: GROWTH * (record.x ?? 0), y: GROWTH * (record.y ?? 0) });
  }
  // The first script begins first: the others may change the colour at once. The stage has no pen, whatever was dragged there.
  for (const stack of scripts.length > 0 && !scope.is_stage ? first_pen_scripts(blocks) : []) {
    const [x, y] = [Math.min(...scripts.map((script) => script.x)), Math.min(...scripts.map((script) => script.y))];
    scripts.unshift({ stack, x, y: y - height_of(stack) });
  }
  return place_scripts(scripts, aside, scope.has_timer_script)
    .map(({ stack, x, y }) => stack_xml(stack, { x, y }))
    .join(',');
}
