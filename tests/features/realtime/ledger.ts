import type { ProjectDocument } from '#document/project_document.ts';
import { type BlockDataJson, type BlockRecord, CALL_TYPES, PROCEDURE_BLOCK_TYPES } from '#plyk';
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

const all_blocks = (doc: ProjectDocument) =>
  entities_of(doc).flatMap(({ block_data_json }) => Object.values(block_data_json.blocks));
const is_definition = ({ type }: BlockRecord) => type === DEF;
const functions_in = (doc: ProjectDocument) => all_blocks(doc).filter(is_definition);
const calls_in = (doc: ProjectDocument) => all_blocks(doc).filter(({ type }) => CALL_TYPES.includes(type));

/** Knows what each of several friends has made, and finds what has become of it. */
export class Ledger {
  /** Until somebody deletes it who has seen it. */
  private readonly made = new Map<string, Friend>();
  /** By the id of a call, that of the function that its author saw behind the name. */
  private readonly called = new Map<string, string | undefined>();

  /** Tells in words what has been made and deleted. */
  note_edit(friend: Friend, before: ProjectDocument, after: ProjectDocument) {
    const [old, now] = [things_in(before), things_in(after)];
    const added = [...now].filter((thing) => !old.has(thing));
    const deleted = [...old].filter((thing) => !now.has(thing));
    for (const thing of added) this.made.set(thing, friend);
    for (const thing of deleted) this.made.delete(thing);

    const ids = new Map(functions_in(after).map(({ id, fields }) => [fields.NAME, id]));
    const functions = new Map(functions_in(before).map(({ id, fields }) => [id, fields.NAME]));
    const calls = new Map(calls_in(before).map((call) => [call.id, call]));
    for (const call of calls_in(after)) {
      const old_call = calls.get(call.id);
      if (!old_call) this.called.set(call.id, ids.get(call.fields.NAME));
      // A call that is off belongs to whoever gives a function the name that it shows.
      const was_off = old_call && ![...functions.values()].includes(old_call.fields.NAME);
      const is_taken = was_off && call.fields.NAME === old_call.fields.NAME && ids.has(call.fields.NAME);
      if (is_taken || (old_call && call !== old_call && !functions.has(this.called.get(call.id) ?? '')))
        this.called.delete(call.id);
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

  /** Each call runs the function that its author meant, or none if somebody has deleted that. */
  wrong_calls(doc: ProjectDocument) {
    const functions = functions_in(doc);
    const names = functions.map(({ fields }) => fields.NAME);
    const doubles = names.filter((name, index) => names.indexOf(name) !== index);
    return [
      ...doubles.map((name) => `two functions are called ${name}`),
      ...calls_in(doc).flatMap(({ id, type, fields, disabled, mutation }) => {
        const run = functions.find((one) => one.fields.NAME === fields.NAME);
        if (!run) return disabled ? [] : `call ${id} of ${fields.NAME} runs nothing`;
        const meant = functions.find((one) => one.id === this.called.get(id));
        if (!meant) return [];
        if (meant !== run) return `call ${id} runs ${fields.NAME} in the place of ${meant.fields.NAME}`;
        const count = (mutation: string) => mutation.split(/<arg|<procedures_2_parameter/).length;
        const surplus = count(mutation) - count(run.mutation);
        if (surplus) return `call ${id} of ${fields.NAME} has ${surplus} arguments too many`;
        // One that needs a result is off as long as its function gives none.
        return disabled && type === CALL_NORETURN ? `call ${id} of ${fields.NAME} is off` : [];
      }),
    ];
  }
}
