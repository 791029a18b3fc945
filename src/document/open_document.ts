import type { ProjectDocument } from './project_document.ts';
import { project_doc_adapter } from './store/project_doc_store.ts';

/** The open project. It is read, never changed: changes go through `project_doc_ops`. */
export function open_document(): ProjectDocument {
  const doc = project_doc_adapter.getDoc();
  if (!doc) throw new Error('No project is open.');
  return doc;
}
