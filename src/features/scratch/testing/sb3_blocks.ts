import type { Primitive, Sb3Block, Sb3Target } from '../sb3_project.ts';

type Input = string | number | TestBlock | TestBlock[];
export type TestBlock = Omit<Sb3Block, 'inputs'> & { given: Record<string, Input> };

/** A Scratch block. A list of blocks is a substack. */
export const op = (
  opcode: string,
  given: Record<string, Input> = {},
  fields: Record<string, string> = {},
): TestBlock => ({
  opcode,
  given,
  // Variables and lists have their names as ids.
  fields: Object.fromEntries(Object.entries(fields).map(([name, text]) => [name, [text, text]])),
});

export const menu = (chosen: string): TestBlock => ({ ...op('menu', {}, { CHOSEN: chosen }), shadow: true });

/** The definition of an own block, and how to call it. */
export function own_block(proccode: string, names: string[], warp = false) {
  const mutation = {
    proccode,
    argumentids: JSON.stringify(names),
    argumentnames: JSON.stringify(names),
    warp: `${warp}`,
  };
  const custom_block = { ...op('procedures_prototype'), shadow: true, mutation };
  return {
    define: op('procedures_definition', { custom_block }),
    call: (given: Record<string, Input> = {}) => ({ ...op('procedures_call', given), mutation }),
  };
}

/** The block map of a target. Each block stands after those inside it and below it. */
export function block_map(...scripts: TestBlock[][]): Sb3Target['blocks'] {
  const blocks: Sb3Target['blocks'] = {};
  function input(value: Input): NonNullable<Sb3Block['inputs']>[string] {
    if (typeof value !== 'object') return [1, [10, String(value)] satisfies Primitive];
    return [!Array.isArray(value) && value.shadow ? 1 : 2, add([value].flat())];
  }
  function add([first, ...rest]: TestBlock[], topLevel = false): string | null {
    if (!first) return null;
    const { given, ...record } = first;
    const inputs = Object.fromEntries(Object.entries(given).map(([name, value]) => [name, input(value)]));
    const next = add(rest);
    const id = `block ${Object.keys(blocks).length}`;
    blocks[id] = { ...record, inputs, next, topLevel };
    return id;
  }
  for (const script of scripts) add(script, true);
  return blocks;
}
