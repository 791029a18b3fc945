import { document_records } from '../document_records.ts';
import { matrix_manager } from './matrix_manager.ts';

export const shared_matrices = document_records('matrix', matrix_manager.get_saved, ({ matrix, toolbox }) =>
  matrix_manager.load(matrix ?? {}, Boolean(toolbox?.block_ai_classification)),
);
