import { document_records } from '../document_records.ts';
import { ml_model_manager } from './ml_model_manager.ts';

export const shared_models = document_records('models', ml_model_manager.get_saved, ({ models }) =>
  ml_model_manager.load(models ?? {}),
);
