// How quick programs run: each figure beside JavaScript written by hand for the same work, in the same run.
import {
  type CompileInput,
  exact_arithmetic,
  new_vorn,
  quick_function,
  type RuntimeList,
  type VariableSpec,
} from '#vorn';
import { modulo } from '../../packages/vorn/src/blocks/exact_arithmetic.ts';
import {
  block,
  call,
  define,
  entity,
  forever,
  get,
  param,
  repeat,
  set,
  type TestBlock,
  type TestPart,
  warp,
} from '../../packages/vorn/src/testing/blocks.ts';
import { tell } from './report.ts';

const silent = () => {};
const no_xml = {
  parseFromString: (): never => {
    throw new Error('These scripts hold no XML.');
  },
};

/** A runtime with the block functions that busy programs call most, and without limits. */
function create_runtime() {
  const vorn = new_vorn({
    version: 1,
    logger: { fatal: silent, error: console.error, warn: silent, info: silent, debug: silent, trace: silent },
    compiler_requirements: { dom_parser: no_xml },
    configuration: {
      max_warp_iterations_per_interpreter_step: 2 ** 30,
      max_procedure_calls_per_interpreter_step: 2 ** 30,
    },
  });
  vorn.basic_blocks().load_domain_functions();
  vorn.get_event_bus().error.all.immediate.sub((report) => {
    throw new Error(JSON.stringify(report));
  });
  const manager = vorn.get_runtime_manager();
  const data = vorn.get_runtime_data();
  const functions = {
    math_arithmetic: quick_function(['A', 'B', 'OP'], exact_arithmetic),
    lists_get: quick_function(['VAR'], (id: string, interpreter_id: string, entity_id: string) =>
      manager.lists_get(id, interpreter_id, entity_id),
    ),
    lists_append: quick_function(['VAR', 'VALUE'], (list: RuntimeList, value: unknown, _id, entity_id: string) => {
      list.push(value);
      const list_id = manager.get_list_id(list, entity_id);
      if (list_id === undefined) return;
      if (manager.is_entity_variable(list_id)) data.report_entity_list_updated(list_id, list, entity_id);
      else data.report_list_updated(list_id, list);
    }),
    lists_get_value: quick_function(['VAR', 'INDEX'], item_of),
    self_go_forward: () => undefined,
  };
  for (const [id, domain_function] of Object.entries(functions)) {
    vorn.get_registry().register({ namespace: '', id, domain_function });
  }
  return vorn;
}

function item_of(list: readonly unknown[], index: unknown): unknown {
  if (typeof index !== 'number' || !Number.isFinite(index)) throw new Error('no index');
  const item = list[index > 0 ? index - 1 : list.length + index];
  if (item === undefined) throw new Error('no item');
  return item;
}

const vorn = create_runtime();
const manager = vorn.get_runtime_manager();
const compiler = vorn.get_compiler();
const start = block('start_on_click');

function load(input: CompileInput[], specs: VariableSpec[] = []) {
  const compiled = 'compile' in compiler && compiler.compile(input);
  if (!compiled || !('result' in compiled)) throw new Error('not compiled');
  return () => {
    manager.clear();
    manager.set_variable_specs(structuredClone(specs));
    manager.load(compiled.result);
    manager.create_singleton_entity_instances();
    manager.run();
  };
}

/** The quickest of several rounds: the one that other programs on the machine disturbed least. */
const best = (values: number[]) => Math.min(...values);

/** The best of several measurements that take turns, so that a busy moment of the machine hits all of them. */
function in_turns(...measurements: (() => number)[]): number[] {
  const rounds = Array.from({ length: 5 }, () => measurements.map((measure_one) => measure_one()));
  return measurements.map((_, i) => best(rounds.map((values) => values[i] ?? Number.NaN)));
}

function time(work: () => void): number {
  const began = performance.now();
  work();
  return performance.now() - began;
}

const ROUNDS = 15;

/** Milliseconds of the first frame of a program, which does all of its work in it. */
function measure_program(input: CompileInput[], specs: VariableSpec[]): number {
  const begin = load(input, specs);
  const times = Array.from({ length: ROUNDS }, () => {
    begin();
    return time(() => manager.update());
  });
  manager.stop();
  return best(times);
}

const measure = (work: () => void, rounds = ROUNDS) => best(Array.from({ length: rounds }, () => time(work)));

const note = (what: string, value: number, unit = 'ms') =>
  console.log(`      ${what.padEnd(58)}${value.toFixed(2).padStart(8)} ${unit}`);

const arithmetic = (A: TestPart, OP: string, B: TestPart) => block('math_arithmetic', { A, OP, B });
const globals = (...ids: string[]): VariableSpec[] => ids.map((id) => ({ type: 'any', id, value: 0, scope: 0 }));
const program = (...script: TestBlock[]) => [entity('cat', [start, ...script])];

/** Cells as the runtime has them: each notes its first change in a frame. */
class HandCell {
  value: unknown = 0;
  is_changed = false;
  readonly changed: HandCell[];
  constructor(changed: HandCell[]) {
    this.changed = changed;
  }
  set(value: unknown) {
    this.value = value;
    if (!this.is_changed) {
      this.is_changed = true;
      this.changed.push(this);
    }
  }
}

function bench_arithmetic() {
  const PASSES = 1_000_000;
  const mixed = arithmetic(arithmetic(get('n'), 'MULTIPLY', 7), 'ADD', get('i'));
  const blocks = program(
    warp(
      repeat(
        PASSES,
        set('n', block('math_modulo', { DIVIDEND: mixed, DIVISOR: 1000 })),
        set('i', arithmetic(get('i'), 'ADD', 1)),
      ),
    ),
  );
  const by_blocks = measure_program(blocks, globals('n', 'i'));
  const expected = manager.get_global_variable('n');
  const [n, i] = [new HandCell([]), new HandCell([])];
  const with_cells = measure(() => {
    n.set(0);
    i.set(0);
    for (let left = PASSES; left > 0; left--) {
      const mixed = exact_arithmetic(exact_arithmetic(n.value, 7, 'MULTIPLY'), i.value, 'ADD');
      n.set(modulo(mixed as number, 1000));
      i.set(exact_arithmetic(i.value, 1, 'ADD'));
    }
  });
  let with_locals_result = 0;
  const with_locals = measure(() => {
    let n = 0;
    let i = 0;
    for (let left = PASSES; left > 0; left--) {
      n = (n * 7 + i) % 1000;
      i += 1;
    }
    with_locals_result = n;
  });
  if (n.value !== expected || with_locals_result !== expected) throw new Error('The loops differ.');
  console.log('Arithmetic in a warp, 1,000,000 passes of 12 blocks');
  note('blocks', by_blocks);
  note('by hand, same cells and exact numbers', with_cells);
  note('by hand, local variables', with_locals);
  tell('vorn', 'blocks against the same cells', by_blocks / with_cells);
  tell('vorn', 'blocks against local variables', by_blocks / with_locals);
}

function bench_lists() {
  const specs: VariableSpec[] = [{ type: 'list', id: 'list', value: [], scope: 0 }, ...globals('i', 'sum')];
  const list = block('lists_get', { VAR: 'list' });
  const count_up = set('i', arithmetic(get('i'), 'ADD', 1));
  const measure_length = (length: number) =>
    measure_program(
      program(
        warp(
          repeat(length, block('lists_append', { VAR: list, VALUE: get('i') }), count_up),
          set('i', 1),
          repeat(length, set('sum', block('lists_get_value', { VAR: list, INDEX: get('i') })), count_up),
        ),
      ),
      specs,
    );
  const measure_by_hand = () => {
    const list: unknown[] = [];
    const [i, sum] = [new HandCell([]), new HandCell([])];
    for (let left = 100_000; left > 0; left--) {
      list.push(i.value);
      i.set(exact_arithmetic(i.value, 1, 'ADD'));
    }
    i.set(1);
    for (let left = 100_000; left > 0; left--) {
      sum.set(item_of(list, i.value));
      i.set(exact_arithmetic(i.value, 1, 'ADD'));
    }
  };
  const [by_blocks = 0, twice = 0, by_hand = 0] = in_turns(
    () => measure_length(100_000),
    () => measure_length(200_000),
    () => measure(measure_by_hand),
  );
  console.log('100,000 appends and 100,000 reads of a list');
  note('blocks', by_blocks);
  note('by hand', by_hand);
  tell('vorn', 'lists: blocks against by hand', by_blocks / by_hand);
  tell('vorn', '200,000 against 100,000', twice / by_blocks);
}

function bench_frames() {
  const measure_sprites = (count: number) => {
    const script = [start, forever(block('self_go_forward', { steps: 1 }))];
    load(Array.from({ length: count }, (_, i) => entity(`sprite ${i}`, script)))();
    const frame = best(Array.from({ length: 1000 }, () => time(() => manager.update())));
    manager.stop();
    return frame;
  };
  console.log('Sprites that move for ever, one frame');
  const [thousand = 0, two_thousand = 0] = in_turns(
    () => measure_sprites(1000),
    () => measure_sprites(2000),
  );
  tell('vorn', '1,000 sprites', thousand);
  tell('vorn', '2,000 sprites against 1,000', two_thousand / thousand);
}

function bench_procedures() {
  const CALLS = 1_000_000;
  const by_blocks = measure_program(
    [entity('cat', [start, warp(repeat(CALLS, call('add', 1)))], [define('add', ['x'], set('sum', param('x')))])],
    globals('sum'),
  );
  const sum = new HandCell([]);
  const add = (x: unknown) => sum.set(x);
  // Chosen again on each pass, so that it stays a call.
  const functions = [
    add,
    (x: unknown) => sum.set(x),
    (x: unknown) => sum.set(x),
    (x: unknown) => sum.set(x),
    (x: unknown) => sum.set(x),
  ];
  const by_hand = measure(() => {
    for (let left = CALLS; left > 0; left--) functions[left % 5]?.(left);
  });
  console.log('1,000,000 procedure calls');
  note('blocks', by_blocks);
  note('by hand', by_hand);
  tell('vorn', 'calls: blocks against by hand', by_blocks / by_hand);
}

function bench_fractions() {
  const measure_step = (step: number) => {
    const add = set('sum', arithmetic(get('sum'), 'ADD', step));
    const duration = measure_program(program(warp(repeat(100_000, add))), globals('sum'));
    return { duration, sum: manager.get_global_variable('sum') };
  };
  const whole = measure_step(1);
  const tenths = measure_step(0.1);
  if (tenths.sum !== 10_000) throw new Error(`0.1 a hundred thousand times is ${tenths.sum}.`);
  console.log('Adding a hundred thousand times, in a warp');
  note('1', whole.duration);
  note('0.1, which makes exactly 10000', tenths.duration);
  tell('vorn', '0.1 against 1', tenths.duration / whole.duration);
}

function bench_load() {
  const COUNT = 100;
  const rest = block('self_go_forward');
  const first: number[] = [];
  const second: number[] = [];
  for (let round = 0; round < 20; round++) {
    const moves = (n: number) =>
      Array.from({ length: 6 }, (_, i) => block('self_go_forward', { steps: arithmetic(get('i'), 'ADD', n + i) }));
    // No script is like another one, in this round or in those before.
    const scripts = Array.from({ length: COUNT }, (_, n) => [start, ...moves((round * COUNT + n) * 10), rest]);
    const begin = load([entity('cat', ...scripts)], globals('i'));
    const start_all = () => {
      begin();
      manager.update();
    };
    first.push(time(start_all) / COUNT);
    for (let i = 0; i < 5; i++) second.push(time(start_all) / COUNT);
  }
  manager.stop();
  console.log('Start of a project with 100 different scripts of 26 blocks');
  tell('vorn', 'first start, a script', best(first));
  tell('vorn', 'second start against the first', best(second) / best(first));
}

bench_load();
bench_arithmetic();
bench_lists();
bench_frames();
bench_procedures();
bench_fractions();
