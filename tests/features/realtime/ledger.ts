import type { ProjectDocument } from '#document/project_document.ts';
import { type BlockDataJson, CALL_TYPES, PROCEDURE_BLOCK_TYPES } from '#plyk';
import type { Friend } from './one_process.ts';

const { DEF, CALL_NORETURN } = PROCEDURE_BLOCK_TYPES;

const known = new WeakMap<BlockDataJson, string[]>();

/** Blocks and notes of one actor or scene. */
function things_in_scripts(scripts: BlockDataJson) {
  const things = known.get(scripts) ?? [
    ...Object.values(scripts.blocks).flatMap(({ id, is_shadow, type }) => (is_shadow ? [] : `${type} ${id}`)),
    ...Object.keys(scripts.comments).map((id) => `note ${id}`),
  ];
  known.set(scripts, things);
  return things;
}

const entities_of = ({ theatre }: ProjectDocument) => Object.values({ ...theatre.scenes, ...theatre.actors });

/** Every piece of work that has a name of its own. */
function things_in(doc: ProjectDocument): Set<string> {
  const { theatre, variables, audio, toolbox_order } = doc;
  const rows = Object.values(variables).flatMap(({ id, value }) =>
    Array.isArray(value) ? value.map((row) => `row ${row} of list ${id}`) : [],
  );
  const drawings = Object.values(theatre.styles).flatMap(({ url }) => url.match(/drawing \d+/) ?? []);
  return new Set([
    ...entities_of(doc).flatMap(({ id, block_data_json }) => [
      `actor or scene ${id}`,
      ...things_in_scripts(block_data_json),
    ]),
    ...Object.keys(variables).map((id) => `variable ${id}`),
    ...Object.keys(audio).map((id) => `sound ${id}`),
    ...rows,
    ...drawings,
    ...toolbox_order,
  ]);
}

export const functions_in = (doc: ProjectDocument) =>
  entities_of(doc).flatMap(({ block_data_json }) => find_functions(block_data_json));
export const calls_in = (doc: ProjectDocument) =>
  entities_of(doc).flatMap(({ block_data_json }) => find_calls(block_data_json));

type Function = { id: string; name: string; parameters: string[]; gives_result: boolean; is_off: boolean };
type Call = {
  id: string;
  type: string;
  name: string;
  function_id: string;
  is_off: boolean;
  arguments: [name: string, value: string][];
  /** Numbers in what it notes for parameters that are gone. */
  kept: string[];
};

/** Records never change. */
function once<T>(find: (scripts: BlockDataJson) => T) {
  const known = new WeakMap<BlockDataJson, T>();
  return (scripts: BlockDataJson) => {
    const found = known.get(scripts) ?? find(scripts);
    known.set(scripts, found);
    return found;
  };
}

/** The blocks in numbered sockets of a block, in their order. */
const in_sockets = ({ blocks, connections }: BlockDataJson, id: string, prefix: string) =>
  Object.entries(connections[id] ?? {})
    .flatMap(([child, link]) =>
      link.type === 'input' && link.input_name.startsWith(prefix)
        ? [[Number(link.input_name.slice(prefix.length)), blocks[child]] as const]
        : [],
    )
    .sort(([a], [b]) => a - b);

const find_functions = once((scripts): Function[] =>
  Object.values(scripts.blocks)
    .filter(({ type }) => type === DEF)
    .map(({ id, fields, disabled }) => {
      const inside = new Set([id]);
      // The set grows while it is walked.
      for (const one of inside) for (const child of Object.keys(scripts.connections[one] ?? {})) inside.add(child);
      return {
        id,
        name: fields.NAME ?? '',
        parameters: in_sockets(scripts, id, 'PARAMS').map(([, block]) => block?.fields.param_name ?? ''),
        gives_result: [...inside].some((one) => scripts.blocks[one]?.type === 'procedures_2_return_value'),
        is_off: disabled === true,
      };
    }),
);

const find_calls = once((scripts): Call[] =>
  Object.values(scripts.blocks)
    .filter(({ type }) => CALL_TYPES.includes(type))
    .map(({ id, type, fields, mutation, disabled }) => {
      const values = new Map(in_sockets(scripts, id, 'ARG'));
      const names = [...mutation.matchAll(/<procedures_2_parameter_shadow[^>]*?\sname=["']([^"']*)/g)];
      return {
        id,
        type,
        name: fields.NAME ?? '',
        function_id: /\sfunction=["']([^"']*)/.exec(mutation)?.[1] ?? '',
        is_off: disabled === true,
        arguments: names.map(([, name = ''], index) => {
          const value = values.get(index);
          return [name, value ? (value.fields.NUM ?? value.type) : 'a hole'];
        }),
        kept: mutation.match(/\b7\d{6}\b/g) ?? [],
      };
    }),
);

/** What is typed into each place, by `input of block` or `parameter of call`. */
const find_values = once(({ blocks, connections }) => {
  const values = new Map<string, string>();
  for (const [id, children] of Object.entries(connections)) {
    const block = blocks[id];
    if (!block || CALL_TYPES.includes(block.type)) continue;
    for (const [child, link] of Object.entries(children)) {
      const value = blocks[child];
      if (link.type === 'input' && value?.is_shadow && value.fields.NUM)
        values.set(`${link.input_name} of ${id}`, value.fields.NUM);
    }
  }
  for (const { id, arguments: given } of find_calls({ blocks, connections, comments: {} }))
    for (const [name, value] of given) values.set(`${name} of ${id}`, value);
  return values;
});
const values_in = (doc: ProjectDocument) =>
  new Map(entities_of(doc).flatMap(({ block_data_json }) => [...find_values(block_data_json)]));
const is_typed = (value = '') => /^7\d{6}$/.test(value);
const is_in = (place: string, thing: string) => place.endsWith(thing.replace(/^\S+/, ' of'));

type Maker = Pick<Friend, 'name' | 'offers' | 'offline'>;

/** Knows what each of several friends has made, and finds what has become of it. */
export class Ledger {
  /** Until somebody deletes it who has seen it. */
  private readonly made = new Map<string, Maker>();
  /** Deleted by two who knew nothing of each other. */
  private readonly unwanted = new Set<string>();
  /** With its maker, and the time offline in which it was deleted, if any. */
  private readonly deleted = new Map<string, { maker?: Maker; offline?: object }>();
  /**
   * With all that was typed in the project. Whoever deletes a call that lacks a parameter takes along what a friend has
   * typed for that: nobody would see it.
   */
  private readonly deletions: { thing: string; values: Map<string, string> }[] = [];
  /** By the id of a call, that of the function that its author saw behind the name; none if it was off. */
  private readonly called = new Map<string, string | undefined>();
  /** All functions that have had a name, or whose calls have. */
  private readonly owners = new Map<string, Set<string>>();
  /** By the id of a deleted function, those that have got its name, and with it its calls. */
  private readonly heirs = new Map<string, Set<string>>();
  /** Under which parameter of which call somebody has seen a number that is nowhere else. */
  private readonly seen = new Map<string, Set<string>>();
  /** What was last typed into a place, until somebody takes it back. */
  private readonly typed = new Map<string, { value: string; friend: Maker }>();
  /** The input or parameter for which a number was typed. */
  private readonly typed_into = new Map<string, string>();
  /** Who has replaced what in a place, or deleted both. */
  private readonly taken_back = new Map<string, Set<Maker>>();

  /** Tells in words what has been made and deleted. */
  note_edit(friend: Maker, before: ProjectDocument, after: ProjectDocument) {
    const [old, now] = [things_in(before), things_in(after)];
    const added = [...now].filter((thing) => !old.has(thing));
    const deleted = [...old].filter((thing) => !now.has(thing));
    const [old_values, values] = [values_in(before), values_in(after)];
    for (const thing of deleted) {
      this.deletions.push({ thing, values: old_values });
      // Each of two wanted it gone: one who takes that back doesn't speak for the other.
      if (this.deleted.has(thing)) this.unwanted.add(thing);
      this.deleted.set(thing, { maker: this.made.get(thing), offline: friend.offline });
      this.made.delete(thing);
      // With a call goes what it keeps for parameters that it has lost.
      for (const place of this.typed.keys()) if (is_in(place, thing)) this.typed.delete(place);
    }
    for (const thing of added) {
      const { maker, offline } = this.deleted.get(thing) ?? {};
      this.deleted.delete(thing);
      // What is back before anybody could hear that it was gone is still its maker's.
      const is_untouched = offline !== undefined && offline === friend.offline;
      if (!this.unwanted.has(thing)) this.made.set(thing, (is_untouched && maker) || friend);
    }

    for (const [place, old] of old_values) {
      if (values.get(place) === old) continue;
      this.taken_back.set(`${old} in ${place}`, (this.taken_back.get(`${old} in ${place}`) ?? new Set()).add(friend));
      if (!values.has(place)) this.typed.delete(place);
    }
    for (const [place, value] of values) {
      if (old_values.get(place) === value) continue;
      // Whoever goes back to a number doesn't speak for another one who has taken it back.
      const is_put_back = [...(this.taken_back.get(`${value} in ${place}`) ?? [])].some((one) => one !== friend);
      const [input = ''] = place.split(' of ');
      if (!this.typed_into.has(value)) this.typed_into.set(value, input);
      // A function that takes a call over gets its numbers for other parameters, which nobody has typed there.
      const is_own = this.typed_into.get(value) === input;
      if (is_typed(value) && is_own && !is_put_back) this.typed.set(place, { value, friend });
      else this.typed.delete(place);
    }

    const functions = functions_in(after);
    const ids = new Set(functions.map(({ id }) => id));
    const by_name = new Map(functions.map(({ id, name }) => [name, id]));
    const note_owner = (name: string, id: string) =>
      this.owners.set(name, (this.owners.get(name) ?? new Set()).add(id));
    for (const { id, name } of functions) note_owner(name, id);
    // Those that a deleted one has left may have another name by now.
    for (const { function_id, name } of calls_in(before)) note_owner(name, function_id);
    for (const { id, name } of functions)
      for (const owner of this.owners.get(name) ?? [])
        if (!ids.has(owner)) this.heirs.set(owner, (this.heirs.get(owner) ?? new Set()).add(id));
    for (const { id, name, arguments: values, kept } of calls_in(after)) {
      const run = by_name.get(name);
      // A copy may get back what the copied call had, under the same parameters.
      if (!this.called.has(id))
        for (const places of kept.flatMap((value) => this.seen.get(value) ?? []))
          for (const place of [...places]) places.add(place.replace(/ of .*/, ` of ${id}`));
      if (!this.called.has(id)) this.called.set(id, run);
      for (const [parameter, value] of values)
        this.seen.set(value, (this.seen.get(value) ?? new Set()).add(`${parameter} of ${id}`));
    }
    return [...added.map((thing) => `+ ${thing}`), ...deleted.map((thing) => `- ${thing}`)].join(', ');
  }

  /** Without what its author could save to a file when it had to give way. */
  lost_things(doc: ProjectDocument) {
    const left = things_in(doc);
    const lost = [...this.made].filter(([thing]) => !left.has(thing));
    const offered = new Map(
      [...new Set(lost.map(([, friend]) => friend))].map((friend) => {
        const offers = friend.offers.map(({ open, kept }) => [things_in(open), kept.map(things_in)] as const);
        return [
          friend,
          (thing: string) => offers.some(([open, kept]) => open.has(thing) && kept.some((one) => !one.has(thing))),
        ];
      }),
    );
    return lost.flatMap(([thing, friend]) => (offered.get(friend)?.(thing) ? [] : `lost: ${thing} of ${friend.name}`));
  }

  /** An heir may have been deleted, too. */
  private heirs_of(deleted: string) {
    const all = new Set([deleted]);
    // The set grows while it is walked.
    for (const id of all) for (const heir of this.heirs.get(id) ?? []) all.add(heir);
    return all;
  }

  /** Of two who type into one place, either may win. */
  lost_values(doc: ProjectDocument) {
    const values = values_in(doc);
    return [...this.typed].flatMap(([place, { value: typed, friend }]) => {
      const value = values.get(place);
      if (value === undefined || is_typed(value) || Number.isNaN(Number(value))) return [];
      // It went with its call, and a third one has brought that back as it was before.
      if (this.deletions.some(({ thing, values }) => is_in(place, thing) && !values.has(place))) return [];
      // Its parameter may be gone. A copy of the call has the same number.
      const has = (one: ProjectDocument) =>
        values_in(one).get(place) === typed ||
        calls_in(one).some(({ id, kept }) => place.endsWith(` of ${id}`) && kept.includes(typed));
      const is_offered = friend.offers.some(({ open, kept }) => has(open) && !kept.every(has));
      return is_offered ? [] : `${place} was ${typed} and is ${value}`;
    });
  }

  /**
   * Each call runs the function that its author meant. When somebody has deleted that, it runs none, or one that has got
   * its name.
   */
  wrong_calls(doc: ProjectDocument) {
    const functions = functions_in(doc);
    const by_name = new Map(functions.map((one) => [one.name, one]));
    const by_id = new Map(functions.map((one) => [one.id, one]));
    const faults = functions.flatMap((one) =>
      by_name.get(one.name) === one ? [] : `two functions are called ${one.name}`,
    );
    for (const { id, type, name, is_off, arguments: values } of calls_in(doc)) {
      const run = by_name.get(name);
      const meant = this.called.get(id);
      const should_be_off = !run || run.is_off || (type !== CALL_NORETURN && !run.gives_result);
      if (is_off !== should_be_off) faults.push(`call ${id} of ${name} is ${is_off ? 'off' : 'on'}`);
      if (meant && by_id.has(meant) && run?.id !== meant)
        faults.push(`call ${id} runs ${run?.name} in the place of ${by_id.get(meant)?.name}`);
      if (meant && run && !by_id.has(meant) && !this.heirs_of(meant).has(run.id))
        faults.push(`call ${id} runs ${run.name}, which nobody has seen there`);
      const names = values.map(([parameter]) => parameter);
      if (run && names.join() !== run.parameters.join())
        faults.push(`call ${id} of ${name} has places for ${names}, not ${run.parameters}`);
      for (const [parameter, value] of values) {
        if (value === 'a hole') faults.push(`call ${id} of ${name} has ${value} for ${parameter}`);
        if (run?.id === meant && is_typed(value) && !this.seen.get(value)?.has(`${parameter} of ${id}`))
          faults.push(`${value} was never in ${parameter} of call ${id}`);
      }
    }
    return faults;
  }
}
