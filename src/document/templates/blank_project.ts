/*
 * Builds a complete project document with one scene and one background style, and exports the
 * pieces from which new_project.ts makes its own variant. Each call makes new records, and display
 * names are looked up at that moment, so the intl object has to be in place by then. The ids are
 * constants, so two blank projects have the same scene and style ids.
 */
import { APPLICATION_VERSION, WORK_TYPE } from '#app/config/application.ts';
import { get_intl } from '#app/i18n/intl.ts';
import { default_screen_style_image } from '#assets/resources/default_resource_images.ts';
import { record_defaults as defaults } from '#coll';
import { type ProjectDocument, type SceneRecord, type StyleRecord, WorkSourceLabel } from '../project_document.ts';
import { get_current_tpx_version } from '../project_info.ts';
import { default_toolbox } from './toolbox_defaults.ts';

/** Every blank and every new project has this scene. */
export const FIRST_SCENE = 'b5e60282-a2d1-478b-802d-a30e77d67e6b';
/**
 * One id in four roles: the key in `styles`, the id in the style record, and the scene's `styles`
 * and `current_style_id`. They have to agree.
 */
const BACKGROUND = 'ae8bcd36-25d3-4ea4-b907-38d4ccf4621b';

/**
 * A function and not a table of texts, so that importing the module asks for no translation.
 * text('screen_name') looks up "default_tpx/screen_name".
 */
export const text = (id: string) => get_intl().formatMessage({ id: `default_tpx/${id}` });

/** A blank project to start with; loaded documents are completed with its values. */
export function get_blank_project_tpx(): ProjectDocument {
  // FIRST_SCENE links `current_entity`, `current_scene`, `scenes_order`, `scenes` and
  // `broadcasts`; change them together.
  return {
    hidden_toolbox: { toolbox: [], blocks: [] },
    work_source_label: WorkSourceLabel.ORIGIN,
    version: get_current_tpx_version(),
    application_version: APPLICATION_VERSION,
    work_type: WORK_TYPE,
    size: { width: 620, height: 900 },
    type: 1,
    project_name: text('blank_project_name'),
    theatre: {
      current_entity: FIRST_SCENE,
      current_scene: FIRST_SCENE,
      scenes_order: [FIRST_SCENE],
      scenes: { [FIRST_SCENE]: first_scene(BACKGROUND) },
      actors: {},
      videos: {},
      styles: {
        [BACKGROUND]: {
          ...built_in_style(BACKGROUND, text('screen_style_name'), default_screen_style_image),
          adaptive: false,
        },
      },
      groups: {},
      timer: {},
    },
    variables: {},
    variable_order: [],
    cloud_variables: {},
    audio: {},
    audio_order: [],
    midimusic: [],
    midi_order: [],
    matrix: {},
    models: {},
    ...default_toolbox(),
    hardware_type: '',
    is_partial: false,
    ai_lab: {},
    broadcasts: { [FIRST_SCENE]: ['Hi'], toJSON: ['Hi'] },
    painter: { color: [] },
  };
}

/**
 * The caller must also put a style record under `background` into `theatre.styles`.
 */
export const first_scene = (background: string): SceneRecord => ({
  ...defaults.scene(),
  id: FIRST_SCENE,
  current_style_id: background,
  name: text('background_name'),
  styles: [background],
  screen_name: text('screen_name'),
});

/** Without `cdn_url`: the first save to the cloud uploads the image like any other. */
export const built_in_style = (id: string, name: string, url: string): StyleRecord => ({
  ...defaults.style(),
  id,
  name,
  url,
});
