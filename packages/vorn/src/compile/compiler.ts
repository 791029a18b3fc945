/*
 * Turns the flat block records and parent-to-child connections of each entity into nested compiled
 * blocks. A fresh `TreeBuilder` per input record first finds the top blocks and checks that the
 * blocks form trees; then definitions are built as procedures and the other chosen top blocks as
 * scripts. The builder descends recursively through inputs and bodies and notes in `current` the
 * block it is reading. A throw on the way ends the whole compile, and `failure` uses `current` to
 * tell where it happened.
 */
import { type ErrorAnnotation, type FaultCode, VornFault } from '../errors.ts';
import type { CompiledBlock, CompiledEntity, CompiledParam, CompiledProcedure } from './compiled_entity.ts';
import { literal_param } from './literals.ts';
import { read_argument_names, read_shadow, type XmlParser } from './shadow_xml.ts';
import type { CompileInput, SourceBlock, SourceBlocks } from './source_blocks.ts';
import { is_block, set_parent } from './tree.ts';

export type CompileFailure = {
  message: string;
  error: { annotation: ErrorAnnotation; stack: string; error: { unique_number: number; description: string } };
};

export type CompileResult = { result: CompiledEntity[] } | CompileFailure;

/** Top block ids that alone are to be compiled. The stack that was clicked comes first. */
export type BlockIdSet = Record<string, true>;

export class Compiler {
  private readonly xml_parser: XmlParser;
  private readonly is_hat: (type: string) => boolean;

  constructor(xml_parser: XmlParser, is_hat: (type: string) => boolean) {
    this.xml_parser = xml_parser;
    this.is_hat = is_hat;
  }

  /**
   * One compiled entity per input record, in the same order. It fails only for data that is no tree of blocks;
   * what a child got wrong is told by `lint`.
   */
  compile(input: readonly CompileInput[], only_block_ids?: BlockIdSet, _flag?: boolean): CompileResult {
    const result: CompiledEntity[] = [];
    for (const { id, blocksJSON } of input) {
      const trees = new TreeBuilder(blocksJSON, this.xml_parser);
      try {
        result.push({ id, ...this.scripts(trees, only_block_ids), running_group_id: {} });
      } catch (error) {
        // One broken entity discards the results of those before it, so a caller gets either all
        // entities or one failure.
        return failure(error, id, trees.current);
      }
    }
    return { result };
  }

  /**
   * Sorts top blocks into scripts and procedures. Without `only_block_ids` it takes hats and
   * definitions that are switched on; with it, the listed ids alone, and then loose stacks and
   * reporters count too. `top_blocks` still checks the whole entity, so a broken tree elsewhere
   * fails a click as well.
   */
  private scripts(trees: TreeBuilder, only_block_ids: BlockIdSet | undefined) {
    const scripts: [string, CompiledBlock][] = [];
    const procedures: [string, CompiledProcedure][] = [];
    const clicked_id = only_block_ids && Object.keys(only_block_ids)[0];
    for (const [id, block] of trees.top_blocks()) {
      if (only_block_ids && !Object.hasOwn(only_block_ids, id)) continue;
      if (is_definition(block.type)) {
        if (block.disabled) continue;
        const procedure = trees.procedure(id);
        procedures.push([id, procedure]);
        // The clicked definition goes into both maps as the same object; lint skips it among the
        // scripts, so that its mistakes are told once.
        if (id === clicked_id) scripts.push([id, procedure]);
      } else if (this.is_hat(block.type) ? !block.disabled : only_block_ids) {
        // A disabled hat does not get here, since `script` would drop it and move up the blocks
        // below. With a loose stack just that happens: if A is off and B hangs below it, the entry
        // has the key A but holds B.
        const script = trees.script(id);
        if (script) scripts.push([id, script]);
      }
    }
    return { compiled_block_map: Object.fromEntries(scripts), procedures: Object.fromEntries(procedures) };
  }
}

export function is_definition(type: string): boolean {
  return type === 'procedures_2_defnoreturn' || type === 'procedures_defnoreturn';
}

function is_procedure_call(type: string): boolean {
  return /^procedures_(2_)?call(no)?return$/.test(type);
}

/** Turns the records and connections of one entity into trees. */
class TreeBuilder {
  /** The record being read, which an unforeseen failure names. */
  current: { id: string; type: string } | undefined;
  private readonly source: SourceBlocks;
  private readonly xml_parser: XmlParser;

  constructor(source: SourceBlocks, xml_parser: XmlParser) {
    this.source = source;
    this.xml_parser = xml_parser;
  }

  /** The blocks that hang on no other, in stored order. Fails for blocks that are no tree. */
  top_blocks(): [string, SourceBlock][] {
    const { blocks, connections } = this.source;
    const children = new Set<string>();
    for (const parent_id of Object.keys(connections)) {
      for (const child_id of Object.keys(connections[parent_id] ?? {})) {
        if (!Object.hasOwn(blocks, child_id)) throw this.broken(parent_id);
        if (children.has(child_id)) throw this.broken(child_id);
        children.add(child_id);
      }
    }
    const top_blocks = Object.entries(blocks).filter(([id]) => !children.has(id));
    const waiting = top_blocks.map(([id]) => id);
    // Crosses off whatever the top blocks lead to. With A -> B and C -> C the set starts as B and
    // C; A leads to B, and C is left over for the check below. Without this a circle would
    // silently be missing from the result, since none of its blocks is a top block.
    for (let id = waiting.pop(); id !== undefined; id = waiting.pop()) {
      children.delete(id);
      if (Object.hasOwn(connections, id)) waiting.push(...Object.keys(connections[id] ?? {}));
    }
    // What no top block leads to hangs in a circle.
    for (const id of children) throw this.broken(id);
    return top_blocks;
  }

  /** The blocks from this one down. A block that is switched off is left out, and those below it move up. */
  script(top_id: string, parent?: CompiledBlock): CompiledBlock | undefined {
    // `parent` is the block whose body holds the stack, and each block of the stack gets that same
    // one, not the block above it. With A, B and C where B is off, A is linked straight to C; if
    // all are off, the result is undefined.
    let first: CompiledBlock | undefined;
    let last: CompiledBlock | undefined;
    for (let id: string | undefined = top_id; id !== undefined; id = this.next_id(id)) {
      if (this.record(id).disabled) continue;
      const block = this.block(id, parent);
      if (last) last.next_block = block;
      first ??= block;
      last = block;
    }
    return first;
  }

  procedure(id: string): CompiledProcedure {
    const block = this.block(id, undefined);
    if (typeof block.params.NAME !== 'string') throw this.fault('procedure_name_not_string');
    const param_names: string[] = [];
    const param_defaults: (string | number)[] = [];
    for (let i = 0; is_block(block.params[`PARAMS${i}`]); i++) {
      const parameter = block.params[`PARAMS${i}`] as CompiledBlock;
      param_names.push(String(parameter.params.param_name ?? ''));
      // `block` passes over the shadow of a filled input, yet here that shadow holds the
      // parameter's default, so it is read again from the record. A number shadow with NUM "5"
      // gives 5; no shadow gives 0.
      const shadow = read_shadow(this.xml_parser, this.record(id).shadows[`PARAMS${i}`] ?? '', block);
      param_defaults.push((shadow?.params.NUM ?? shadow?.params.TEXT ?? 0) as string | number);
    }
    if (param_names.length === 0) param_names.push(...read_argument_names(this.xml_parser, this.record(id).mutation));
    // Changes the same object, because the blocks of the body already point to it as their parent.
    // The parameter inputs drop out of `params`, so lint does not visit them as ordinary inputs.
    return Object.assign(block, { params: { NAME: block.params.NAME }, param_names, param_defaults });
  }

  private block(id: string, parent: CompiledBlock | undefined): CompiledBlock {
    const record = this.record(id);
    const block: CompiledBlock = set_parent({ id, type: record.type, params: {} }, parent);
    if (!parent && record.is_output) block.is_output = true;
    const params: [string, CompiledParam][] = Object.entries(record.fields).map(([name, text]) => [
      name,
      literal_param(record.type, name, text),
    ]);
    const bodies: [string, CompiledBlock][] = [];
    const filled = new Set<string>();
    for (const [child_id, connection] of this.children(id)) {
      if (connection.type !== 'input') continue;
      const name = connection.input_name;
      // Noted even if the block is disabled or its body comes out empty, so that the shadow does
      // not step in for it.
      filled.add(name);
      if (connection.input_type === 'value') {
        // A stack can close over a missing block, but an input cannot. A disabled value is
        // therefore still built and marked, and lint reports it as `disabled_param`.
        const value = this.block(child_id, block);
        params.push([name, this.record(child_id).disabled ? Object.assign(value, { disabled: true }) : value]);
      } else {
        const body = this.script(child_id, block);
        if (body) bodies.push([name, body]);
      }
    }
    for (const [name, text] of Object.entries(record.shadows)) {
      const shadow = filled.has(name) ? undefined : read_shadow(this.xml_parser, text, block);
      if (shadow) params.push([name, shadow]);
    }
    block.params = Object.fromEntries(params);
    if (bodies.length > 0) block.child_block = Object.fromEntries(bodies);
    // Reading the children moved `current` on to them, and the check below must name this block.
    this.current = block;
    if (is_procedure_call(block.type) && typeof block.params.NAME !== 'string') {
      throw this.fault('procedure_call_name_not_string');
    }
    return block;
  }

  private children(id: string) {
    const { connections } = this.source;
    return Object.hasOwn(connections, id) ? Object.entries(connections[id] ?? {}) : [];
  }

  private next_id(id: string): string | undefined {
    return this.children(id).find(([, connection]) => connection.type === 'next')?.[0];
  }

  private record(id: string): SourceBlock {
    // Ids come from stored data, so one such as `constructor` must not find a member of the
    // prototype.
    const record = Object.hasOwn(this.source.blocks, id) ? this.source.blocks[id] : undefined;
    if (!record) throw this.broken(id);
    this.current = { id, type: record.type };
    return record;
  }

  private broken(id: string): VornFault {
    const { blocks } = this.source;
    this.current = { id, type: Object.hasOwn(blocks, id) ? (blocks[id]?.type ?? '') : '' };
    return this.fault('unknown_compiler_error');
  }

  private fault(name: Extract<FaultCode, readonly ['VORN.COMPILER.SYSTEM', unknown]>[1]): VornFault {
    return new VornFault(['VORN.COMPILER.SYSTEM', name]);
  }
}

function failure(thrown: unknown, entity_id: string, block?: { id: string; type: string }): CompileFailure {
  const fault =
    thrown instanceof VornFault ? thrown : new VornFault(['VORN.COMPILER.SYSTEM', 'unknown_compiler_error']);
  const { annotation, error } = fault.at(entity_id, block);
  const stack = thrown instanceof Error ? (thrown.stack ?? '') : '';
  return { message: 'The scripts could not be compiled', error: { annotation, stack, error } };
}
