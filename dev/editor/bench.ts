// What `npm run bench -- workspace` runs inside this page.
import { editor_parts } from '#document/editor_parts.ts';
import { project_doc_adapter } from '#document/store/project_doc_store.ts';
import { Plyk } from '#plyk';

declare global {
  interface Window {
    measure_switch: typeof measure_switch;
  }
}

const ROUNDS = 7;

const next_image = () => new Promise((done) => requestAnimationFrame(() => setTimeout(done)));

/** Scripts of so many blocks, each with a number of its own. */
function make_scripts(count: number) {
  const waits = Array.from({ length: Math.floor(count / 2) }, (_, index) => {
    const value = `<value name="time"><shadow type="math_number"><field name="NUM">${index}</field></shadow></value>`;
    return `<block type="wait" x="${(index % 12) * 220}" y="${Math.floor(index / 12) * 60}">${value}</block>`;
  });
  const rest = count % 2 ? '<block type="start_on_click"/>' : '';
  return Plyk.json.workspace_dom_to_json(Plyk.xml.text_to_dom(`<xml>${waits.join('')}${rest}</xml>`));
}

/** The median of the times, in ms, from the choice of an actor to its drawn blocks. */
export async function measure_switch(count: number) {
  const theatre = project_doc_adapter.getDoc()?.theatre;
  const [actor] = Object.values(theatre?.actors ?? {});
  const [scene] = Object.values(theatre?.scenes ?? {});
  const { workspace_panel } = editor_parts;
  if (!actor || !scene || !workspace_panel) throw new Error('The page has no project.');
  actor.block_data_json = make_scripts(count);
  const times: number[] = [];
  for (let round = 0; round < ROUNDS; round += 1) {
    workspace_panel.select_workspace_by_id(scene.id);
    await next_image();
    const start = performance.now();
    workspace_panel.select_workspace_by_id(actor.id, { with_loading: true });
    while ((Plyk.mainWorkspace?.get_all_blocks().length ?? 0) < count) await next_image();
    await next_image();
    times.push(performance.now() - start);
  }
  return times.sort((a, b) => a - b)[Math.floor(ROUNDS / 2)] ?? Number.NaN;
}
