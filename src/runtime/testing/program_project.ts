import { block, type TestBlock, type TestPart } from '#vorn/testing';
import { stored_scripts } from './stored_scripts.ts';

const SQUARE = `<svg xmlns="http://www.w3.org/2000/svg" width="60" height="60"><rect width="60" height="60" fill="blue"/></svg>`;

/** Actor name, which is its id too -> its scripts. */
type Actors = Record<string, TestBlock[][]>;

/** Where the monitor of the list stands on the stage. */
export const OUT_PLACE = { x: -300, y: 440 };

/** Notes what a program has found out in its list "out". */
export const note_out = (VALUE: TestPart) => block('lists_append', { VAR: block('lists_get', { VAR: 'out' }), VALUE });

/** The text of a project file: scenes with their actors, all of them blue squares in the middle of the stage. */
export function program_project(scenes: Record<string, Actors>): string {
  const styles = { blue: { id: 'blue', name: 'Blue', url: `data:image/svg+xml;base64,${btoa(SQUARE)}` } };
  const theatre = { scenes_order: Object.keys(scenes), scenes: {}, groups: {}, actors: {}, styles };
  for (const [scene, actors] of Object.entries(scenes)) {
    const group_order = Object.keys(actors).map((id) => `group of ${id}`);
    Object.assign(theatre.scenes, { [scene]: { screen_name: scene, group_order } });
    for (const [id, scripts] of Object.entries(actors)) {
      const group = { id: `group of ${id}`, name: '', is_group: false, actors: [id], scene, visible: true };
      const actor = { name: id, styles: ['blue'], scene, x: 0, y: 0, block_data_json: stored_scripts(id, ...scripts) };
      Object.assign(theatre.groups, { [group.id]: group });
      Object.assign(theatre.actors, { [id]: actor });
    }
  }
  const out = { id: 'out', name: 'out', type: 'list', value: [], is_global: true, visible: true, theme: 'common' };
  const variables = { out: { ...out, position: OUT_PLACE, offset: { x: 0, y: 0 }, scale: 1 } };
  return JSON.stringify({ version: 25, project_name: 'Program', theatre, variables, variable_order: ['out'] });
}
