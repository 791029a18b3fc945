/*
 * Joins the model manager's saved list and its loader under 'models'.
 */
import { shared_records } from '../shared_records.ts';
import { ml_model_manager } from './ml_model_manager.ts';

export const shared_models = shared_records('models', ml_model_manager.get_saved, ({ models }) =>
  ml_model_manager.load(models),
);
