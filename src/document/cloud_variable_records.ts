import type { CloudVariableRecord } from './project_document.ts';
import { project_doc_adapter } from './store/project_doc_store.ts';

/** The open project's cloud variables and cloud lists, by id. Their values are the service's, not the project's. */
export const cloud_variable_records = (): Record<string, CloudVariableRecord> =>
  project_doc_adapter.getDoc()?.cloud_variables ?? {};

/** Those of the given types, the newest first. */
export const cloud_variables_of = (...types: CloudVariableRecord['type'][]) =>
  Object.values(cloud_variable_records())
    .filter(({ type }) => types.includes(type))
    .reverse();
