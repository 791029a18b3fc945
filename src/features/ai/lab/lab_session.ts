import { show_error_toast } from '#ui_kit/notices/show_error_toast.ts';
import { lab_text } from '../ai_text.ts';
import {
  type AILabModelRecord,
  data_state_of,
  empty_table,
  type ModelState,
  ModelType,
  NO_ROWS,
  type RowRange,
  type TableData,
  type TrainingState,
  untrained,
} from '../lab_models/model_record.ts';
import { network_of } from '../lab_models/prediction.ts';
import { type Bounds, scale_row } from '../network/scaling.ts';
import { AILabTrainer, type Figures, type Round } from './lab_trainer.ts';
import { bounds_of, samples_of, type Table } from './table_edits.ts';

type LabState = {
  /** Its network and bounds belong together, and stay until a training has new ones. Untrained, it has no network. */
  model: ModelState;
  training: TrainingState;
  data: TableData;
  /** Per class, the rows that blocks have added. */
  added_rows: RowRange[];
  /** The figures of each cycle since the training began. */
  history: readonly Figures[];
  has_unsaved_edits: boolean;
};

const new_model = (): ModelState => ({
  model_name: lab_text('untitled_model'),
  model_type: ModelType.DATA,
  features: [`${lab_text('feature')}1`],
  classifications: [1, 2].map((number) => lab_text('classification') + number),
  hidden_layers: [4, 4],
  max: [],
  min: [],
});

export const sizes_of = ({ features, hidden_layers, classifications }: ModelState) => [
  features.length,
  ...hidden_layers,
  classifications.length,
];

/** Whether the columns and classes that the model's network knows stay in their places. */
function fits_network(model: ModelState, { features, classifications }: Table) {
  const network = network_of(model);
  const stay = (names: string[], now: string[], known = 0) =>
    names.slice(0, known).every((name, index) => name === now[index]);
  return (
    stay(model.features, features, network?.input_size) &&
    stay(model.classifications, classifications, network?.output_size)
  );
}

/** One model from the opening of the lab to its closing: its table, its network and its training. */
export class LabSession {
  state: LabState;
  /** Of the rows in training. */
  private training_bounds: Bounds = { max: [], min: [] };
  private readonly listeners = new Set<() => void>();
  private readonly trainer = new AILabTrainer({
    on_round: (round) => this.take_round(round),
    on_failure: () => {
      this.reset_training();
      show_error_toast('bad_network_notice');
    },
  });

  /** Without a record it is a new model. */
  constructor(record?: AILabModelRecord) {
    const model = record?.model_state ?? new_model();
    const training = record?.training_state ?? untrained();
    const added_rows = record?.data_state?.symbol_index ?? [];
    const data = record?.data_state?.data ?? empty_table(model);
    this.state = { model, training: at_rest(training), data, added_rows, history: [], has_unsaved_edits: false };
    if (!record || added_rows.some(([first]) => first >= 0)) this.reset_training();
    // Nothing is lost when the lab closes on a model that the project has, with the rows that blocks have added.
    this.state = { ...this.state, has_unsaved_edits: !record };
  }

  subscribe = (listener: () => void) => {
    this.listeners.add(listener);
    return () => void this.listeners.delete(listener);
  };

  dispose() {
    this.trainer.dispose();
  }

  get_save_info(): AILabModelRecord {
    const { model, training, data } = this.state;
    return { model_state: model, training_state: at_rest(training), data_state: data_state_of(data) };
  }

  // The table

  get table(): Table {
    const { model, data } = this.state;
    return { features: model.features, classifications: model.classifications, data };
  }

  change_table(table: Table) {
    const { features, classifications, data } = table;
    const before = this.state;
    // The marks stay on their rows as long as these stay in their places.
    const added_rows = data.map((rows, index) => {
      const has_moved = data.length < before.data.length || rows.length < (before.data[index]?.length ?? 0);
      return has_moved ? NO_ROWS : (before.added_rows[index] ?? NO_ROWS);
    });
    this.update({ model: { ...before.model, features, classifications }, data, added_rows });
    if (!fits_network(before.model, table)) this.forget_network();
    this.reset_training();
  }

  /** Shows what is being typed; it counts once it is given to `change_table`. */
  show_typing({ data }: Table) {
    this.update({ data });
  }

  /** Names and the like, which mean nothing to the network. */
  describe(changes: Partial<Pick<ModelState, 'model_name' | 'model_type' | 'features' | 'classifications'>>) {
    this.update({ model: { ...this.state.model, ...changes } });
  }

  // The training

  set_hidden_layers(hidden_layers: number[]) {
    this.update({ model: { ...this.state.model, hidden_layers } });
    this.reset_training();
  }

  set_training(changes: Partial<TrainingState>) {
    this.update({ training: { ...this.state.training, ...changes } });
  }

  private forget_network() {
    this.update({ model: { ...this.state.model, net: undefined } });
    this.set_training({ training_started_at: undefined });
  }

  /** The next training begins from scratch. */
  reset_training() {
    this.trainer.discard();
    const { model } = this.state;
    if (!model.net) this.update({ model: { ...model, ...bounds_of(this.table) } });
    this.set_training({ training_status: 'wait_start', current_training_times: 0, current_acc: 0, current_loss: 0 });
    this.update({ history: [] });
  }

  /** In custom mode a stopped training goes on; every other begins from scratch. */
  start_training() {
    const { is_custom_mode, training_status, learning_rate, num_training_iterations } = this.state.training;
    const goes_on = is_custom_mode && training_status === 'stopped' && this.trainer.can_continue;
    if (!goes_on) this.reset_training();
    this.set_training({ training_status: 'training', training_started_at: new Date().toISOString() });
    const setup = goes_on ? undefined : this.make_setup(is_custom_mode ? learning_rate : undefined);
    this.trainer.start(setup, is_custom_mode ? num_training_iterations : undefined);
  }

  stop_training() {
    this.trainer.stop();
  }

  private make_setup(learning_rate?: number) {
    const { model, data } = this.state;
    const bounds = bounds_of(this.table);
    this.training_bounds = bounds;
    const samples = samples_of(data).map(({ input, class_index }) => ({
      input: scale_row(input, bounds),
      class_index,
    }));
    return { samples, sizes: sizes_of(model), learning_rate };
  }

  private take_round({ epochs, net, history, is_last }: Round) {
    const { accuracy = 0, loss = 0 } = history.at(-1) ?? {};
    const figures = { current_training_times: epochs, current_acc: accuracy, current_loss: loss };
    this.update({
      model: { ...this.state.model, ...this.training_bounds, net },
      training: { ...this.state.training, ...figures, training_status: is_last ? 'stopped' : 'training' },
      history,
    });
  }

  private update(changes: Partial<LabState>) {
    this.state = { ...this.state, ...changes, has_unsaved_edits: true };
    for (const listener of this.listeners) listener();
  }
}

/** A training does not go on in a saved model: it has stopped where it was. */
const at_rest = (training: TrainingState): TrainingState =>
  training.training_status === 'training' ? { ...training, training_status: 'stopped' } : training;
