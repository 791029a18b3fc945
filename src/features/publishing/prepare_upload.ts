import type { CompiledDocument } from '#document/builders/saved_forms.ts';
import type { ProjectDocument } from '#document/project_document.ts';
import * as steps from '#features/cloud/save/cloud_save_steps.ts';

/**
 * Notes at once which images and sounds of a built document have no URL yet, since the project may change or close.
 * Gives the function that uploads those and then the document, and resolves with the document's URL.
 */
export function prepare_upload(document: ProjectDocument | CompiledDocument) {
  const resources = steps.collect_save_resources(document);
  return async (project_name = document.project_name) => {
    await steps.upload_ai_lab_data(document);
    await steps.upload_save_resources(document, resources);
    return steps.upload_document({ ...document, project_name }, 'compile_result' in document ? 'json' : 'tpx4');
  };
}
