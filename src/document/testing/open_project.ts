// Scripts are searched for what their blocks name.
import '#blocks/definitions/block_definitions.ts';
import { createIntl } from 'react-intl';
import { set_intl } from '#app/i18n/intl.ts';
import { app_store } from '#app/store/app_store.ts';
import { broadcast_manager } from '../broadcasts/broadcast_manager.ts';
import type { ProjectDocument } from '../project_document.ts';
import { action_set_project_state } from '../project_state.ts';
import { project_doc_adapter } from '../store/project_doc_store.ts';
import { get_new_project_tpx } from '../templates/new_project.ts';

/**
 * The English texts for the ids that the templates and edits ask for. With them the mascot is
 * called "Velmora" and its costumes "Velmora(1)" to "Velmora(5)".
 */
const messages = {
  'default_tpx/blank_project_name': 'Blank project',
  'default_tpx/new_project_name': 'New project',
  'default_tpx/background_name': 'Background',
  'default_tpx/screen_name': 'Scene',
  'default_tpx/screen_style_name': 'Blank scene',
  'default_tpx/velmora_jump_jump': 'Velmora',
  'default_tpx/new_sprite': 'new Sprite',
  'name_error/default_name': 'unnamed',
  'project/copy': 'Copy',
};

/** Opens a project as the load does, for tests without a page: a new one unless another is given. */
export function open_project(tpx?: ProjectDocument): ProjectDocument {
  // This has to come first: building the new project in the next line already looks up its names.
  set_intl(createIntl({ locale: 'en', messages }));
  const doc = tpx ?? get_new_project_tpx();
  project_doc_adapter.createDocFromTPX(doc);
  // Broadcasts are loaded separately from the document, from the same object.
  broadcast_manager.load_broadcasts_from_tpx(doc);
  app_store.dispatch(action_set_project_state({ work_name: doc.project_name }));
  // This is the object that was given or built. To see the project after edits, read it with
  // open_document.
  return doc;
}

/**
 * The same ids as in templates/new_project.ts and, for SCENE, FIRST_SCENE in
 * templates/blank_project.ts. They hold for a new project only, not for one passed to
 * `open_project`.
 */
export const MASCOT = 'a6a2046b-27b2-418e-b88d-30c8070a05b9';
export const MASCOT_GROUP = '32eac34d-ee3f-4268-9d11-378113d57c35';
export const SCENE = 'b5e60282-a2d1-478b-802d-a30e77d67e6b';
