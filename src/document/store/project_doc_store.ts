import { ProjectDocAdapter } from './project_doc_adapter.ts';

/** The one project document of this page. */
export const project_doc_adapter = new ProjectDocAdapter();
