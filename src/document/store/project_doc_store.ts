import { type as json1 } from 'ot-json1';
import { ProjectDocAdapter } from './project_doc_adapter.ts';

/** The one project document of this page. */
export const project_doc_adapter = new ProjectDocAdapter();

// Tools beside the page build their operations with the editor's own library.
Object.assign(globalThis, { json1 });
