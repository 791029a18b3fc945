/*
 * Builds the document of a new project by laying its own label, name and theatre over the blank
 * project. The theatre replaces the blank one whole and is not merged with it, so it has to carry
 * every branch itself, even the empty ones. The drawings are registered once, on import, while the
 * records and scripts are built anew for each document.
 */
import { own_drawings } from '#app/images/image_checks.ts';
import { make_data_url } from '#app/utils/urls.ts';
import { record_defaults as defaults } from '#coll';
import { type ProjectDocument, type TheatreRecord, WorkSourceLabel } from '../project_document.ts';
import { built_in_style, FIRST_SCENE, first_scene, get_blank_project_tpx, text } from './blank_project.ts';
import paper_theatre from './images/paper_theatre.svg?raw';
import jump_1 from './images/velmora_jump_1.svg?raw';
import jump_2 from './images/velmora_jump_2.svg?raw';
import jump_3 from './images/velmora_jump_3.svg?raw';
import jump_4 from './images/velmora_jump_4.svg?raw';
import jump_5 from './images/velmora_jump_5.svg?raw';
import { actor_script, scene_script } from './new_project_scripts.ts';

/**
 * MASCOT and GROUP are written out again in testing/open_project.ts; a change here has to be made
 * there, too.
 */
const MASCOT = 'a6a2046b-27b2-418e-b88d-30c8070a05b9';
const GROUP = '32eac34d-ee3f-4268-9d11-378113d57c35';
const BACKGROUND = '2575694c-5adf-4d27-b2fa-247214547248';

/**
 * btoa throws on characters above U+00FF, so the SVG files must keep to Latin-1 text.
 */
const drawing = (svg: string) => make_data_url(btoa(svg), 'image', 'svg');

/** The last image is the mascot at rest: it shows until the program runs. */
const RESTING = '85b970e6-f5f9-4c10-bae6-192e2a19d499';
/**
 * The order is that of the actor's styles, and it gives the numbers in their names: jump_1 becomes
 * "Velmora(1)" in English, and the resting one "Velmora(5)".
 */
const COSTUMES: [id: string, svg: string][] = [
  ['103f83da-6628-4201-86d9-b709e3856538', jump_1],
  ['d7600d26-54fd-4e51-81a3-c2b6545e4006', jump_2],
  ['77ae2c51-5d10-4f3a-82b0-968cdb257695', jump_3],
  ['26544bb0-6e6f-4278-97e8-59a657381b0a', jump_4],
  [RESTING, jump_5],
];

// Registered is the SVG text itself, not the data URL that `drawing` makes of it.
for (const svg of [paper_theatre, ...COSTUMES.map(([, costume]) => costume)]) own_drawings.add(svg);

/** What the editor opens when nothing else is asked for: a scene that rolls past a jumping mascot. */
export function get_new_project_tpx(): ProjectDocument {
  // The spread stands first so that the keys below win. The broadcasts of the blank project still
  // fit, because both projects use FIRST_SCENE.
  return {
    ...get_blank_project_tpx(),
    work_source_label: WorkSourceLabel.DEFAULT,
    project_name: text('new_project_name'),
    theatre: theatre(),
  };
}

/**
 * Links run both ways and must agree: the scene lists the actor and the group, the group lists the
 * actor, and both name the scene.
 */
function theatre(): TheatreRecord {
  // Looked up once, for the actor and as the stem of its costume names.
  const mascot_name = text('velmora_jump_jump');
  return {
    current_entity: FIRST_SCENE,
    current_scene: FIRST_SCENE,
    scenes_order: [FIRST_SCENE],
    scenes: {
      [FIRST_SCENE]: {
        ...first_scene(BACKGROUND),
        actors: [MASCOT],
        group_order: [GROUP],
        workspace_offset: { x: 535, y: 42 },
        block_data_json: scene_script(),
      },
    },
    actors: {
      [MASCOT]: {
        ...defaults.actor(),
        id: MASCOT,
        name: mascot_name,
        x: -133.7069227393932,
        y: -187.9917689732144,
        scene: FIRST_SCENE,
        scale: 96.72806971358581,
        current_style_id: RESTING,
        styles: COSTUMES.map(([id]) => id),
        workspace_offset: { x: 357, y: 82 },
        block_data_json: actor_script(),
      },
    },
    videos: {},
    styles: {
      ...Object.fromEntries(
        COSTUMES.map(([id, svg], i) => [id, built_in_style(id, `${mascot_name}(${i + 1})`, drawing(svg))]),
      ),
      [BACKGROUND]: built_in_style(BACKGROUND, text('screen_style_name'), drawing(paper_theatre)),
    },
    groups: {
      [GROUP]: { ...defaults.group(), id: GROUP, actors: [MASCOT], scene: FIRST_SCENE },
    },
    timer: {},
  };
}
