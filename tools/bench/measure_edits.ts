import '#start/store.ts';
import '#document/testing/idle_parts.ts';
import type { BlockRecord } from '#plyk';
import { project_doc_ops } from '../../src/document/edit/project_doc_ops.ts';
import { register_doc_effects } from '../../src/document/effects/register_doc_effects.ts';
import { open_document } from '../../src/document/open_document.ts';
import type { ActorRecord, ProjectDocument, VariableRecord } from '../../src/document/project_document.ts';
import { queue_doc_task } from '../../src/document/store/doc_task_queue.ts';
import { get_new_project_tpx } from '../../src/document/templates/new_project.ts';
import { MASCOT, open_project } from '../../src/document/testing/open_project.ts';

const ACTORS = 20;
const BLOCKS_PER_ACTOR = 2000;
const STYLES_PER_ACTOR = 15;
const ROUNDS = 50;

const id_of = (kind: string, index: number) =>
  `${kind}-0000-4000-8000-${String(index).padStart(12, '0')}`.padStart(36, '0');

function large_project(): ProjectDocument {
  open_project();
  const doc = get_new_project_tpx();
  const { actors, styles } = doc.theatre;
  const mascot = actors[MASCOT] as ActorRecord;
  const [sample_block] = Object.values(mascot.block_data_json.blocks) as [BlockRecord];
  const [sample_style] = Object.values(styles);
  for (let index = 0; index < ACTORS; index++) {
    const id = id_of('a', index);
    const blocks = Array.from({ length: BLOCKS_PER_ACTOR }, (_, block) => {
      const block_id = `block${index}_${block}`;
      return [block_id, { ...structuredClone(sample_block), id: block_id }];
    });
    const style_ids = Array.from({ length: STYLES_PER_ACTOR }, (_, style) =>
      id_of('b', index * STYLES_PER_ACTOR + style),
    );
    for (const style_id of style_ids)
      styles[style_id] = { ...sample_style, id: style_id } as typeof sample_style & object;
    const block_data_json = { blocks: Object.fromEntries(blocks), connections: {}, comments: {} };
    actors[id] = { ...mascot, id, styles: style_ids, block_data_json };
  }
  return doc;
}

/** Times each edit from the call to the moment when the store has followed. */
export async function measure_edits() {
  register_doc_effects();
  open_project(large_project());
  const { actor, style, variable, block } = project_doc_ops;
  const { theatre } = open_document();
  const actor_id = id_of('a', 7);
  const style_id = theatre.actors[actor_id]?.styles[3] ?? '';
  const blocks = theatre.actors[actor_id]?.block_data_json.blocks ?? {};
  const block_path = ['blocks', Object.keys(blocks)[999] ?? '', 'location'];

  const edits: Record<string, (round: number) => void> = {
    'an actor is moved': (x) => actor.set_actor_props(actor_id, { x }),
    'a costume is renamed': (round) => style.set_style_props(style_id, { name: `hat ${round}` }),
    'a variable is added': (round) =>
      variable.add_variable({ id: id_of('c', round), name: `v${round}`, is_global: true } as VariableRecord),
    'a block is moved': (x) =>
      block.mutation_update_action(actor_id, { replace: [{ path: block_path, old_value: true, new_value: [x, x] }] }),
  };

  const medians: [edit: string, median: number][] = [];
  for (const [edit, run] of Object.entries(edits)) {
    const times: number[] = [];
    for (let round = 0; round < ROUNDS; round++) {
      const start = performance.now();
      run(round);
      await new Promise<void>((done) => queue_doc_task(done));
      times.push(performance.now() - start);
    }
    times.sort((a, b) => a - b);
    medians.push([edit, times[ROUNDS / 2] ?? Number.NaN]);
  }
  return medians;
}
