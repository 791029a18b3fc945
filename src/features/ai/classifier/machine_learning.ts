import { clamp } from '#app/utils/numbers.ts';
import { create_task_queue } from '#app/utils/task_queue.ts';
import { domain_error } from '#runtime/functions/domain_error.ts';
import type { Plot } from '../charts/heat_map.tsx';
import type { MlModelManager } from '../models/ml_model_manager.ts';
import { Network } from '../network/network.ts';
import { read_network, to_network_text } from '../network/network_json.ts';
import { type Bounds, get_data_boundary, scale_row } from '../network/scaling.ts';
import { PASSES_PER_TRAINING, type TrainingRequest } from './training_passes.ts';

const CLASSES = 2;
const MAX_NEURONS = 5;

/** A model after a training, as its window on the stage shows it. Only one of two features has a plot. */
export type TrainingReport = { id: string; name: string; times: number; network: string; plot?: Plot };

type ClassifierHost = {
  models: MlModelManager;
  /** Whether the user has closed the model's window. */
  is_hidden(id: string): boolean;
  report(report: TrainingReport): void;
};

type Input = { rows: number[][]; dimension: number; bounds: Bounds };
/** The label of each class, and the class of each sample. */
type Output = { labels: unknown[]; classes: number[] };

/** A feature without a range enters the network as it is. */
const scale = (row: readonly number[], bounds: Bounds) => scale_row(row, bounds, (value) => value);

const hidden_size = (size: number) => clamp(Math.round(size), 1, MAX_NEURONS);

/** The two-class classifier behind the blocks that set tensors, train and predict. */
export class MachineLearning {
  private readonly host: ClassifierHost;
  private input: Input | undefined;
  private output: Output | undefined;
  private prediction: { labels: unknown[]; probabilities: number[] } | undefined;
  private worker: Worker | undefined;
  /** Trainings take turns, so that each goes on from the network that the one before has left. */
  private in_turn = create_task_queue();

  constructor(host: ClassifierHost) {
    this.host = host;
  }

  /** Forgets the data of the run. Trainings that are under way or waiting never end. */
  reset() {
    this.end_worker();
    this.input = undefined;
    this.output = undefined;
    this.prediction = undefined;
    this.in_turn = create_task_queue();
  }

  /** One list for each feature. */
  set_input_tensor(columns: unknown[][]) {
    const [first] = columns;
    if (!first) throw domain_error('unknown_error');
    if (columns.some(({ length }) => length !== first.length)) throw domain_error('input_shape_error');
    const rows = Array.from(first, (_, index) => columns.map((column) => column[index]));
    if (!rows.every((row): row is number[] => row.every(Number.isFinite))) throw domain_error('input_data_error');
    this.input = { rows, dimension: columns.length, bounds: get_data_boundary(rows, columns.length) };
  }

  set_output_tensor(list: unknown[]) {
    const labels = [...new Set(list)];
    if (labels.length > CLASSES) throw domain_error('output_data_error');
    this.output = { labels, classes: Array.from(list, (label) => Number(!Object.is(label, labels[0]))) };
  }

  set_layer(id: string, sizes: number[]) {
    if (sizes.length === 0) throw domain_error('layer_shape_error');
    this.host.models.change_model(id, { layer: sizes.map(hidden_size), update: true, training_times: 0 });
  }

  /** Trains on the tensors as they are now, whatever other scripts set while it waits. */
  train(id: string): Promise<void> {
    const { input, output } = this;
    if (!input?.rows.length) throw domain_error('empty_input_tensor_error');
    if (!output?.classes.length) throw domain_error('empty_output_tensor_error');
    if (input.rows.length !== output.classes.length) throw domain_error('output_shape_error');
    return this.in_turn(() => this.run_training(id, input, output));
  }

  predict(id: string, values: number[]) {
    const model = this.host.models.get_model(id);
    if (!model?.network) throw domain_error('empty_model_error');
    const network = network_of(model.network);
    if (values.length !== network.input_size) throw domain_error('predict_size_error');
    const probabilities = network
      .forward(scale(values, { max: model.max ?? [], min: model.min ?? [] }))
      .map((probability) => clamp(Number(probability.toFixed(2)), 0.01, 0.99));
    this.prediction = { labels: model.output_value, probabilities };
  }

  get_predict_result() {
    const { labels = [], probabilities: [first = 0] = [] } = this.prediction ?? {};
    return labels.length === 0 ? '' : labels[first >= 0.5 ? 0 : 1];
  }

  get_predict_probability = () => [...(this.prediction?.probabilities ?? [])];

  private async run_training(id: string, { rows, dimension, bounds }: Input, { labels, classes }: Output) {
    const { models } = this.host;
    const before = this.network_to_train(id, dimension);
    const samples = rows.map((input, index) => ({ input, class_index: classes[index] ?? 0 }));
    const scaled = samples.map((sample) => ({ ...sample, input: scale(sample.input, bounds) }));
    const network = await this.ask_worker({ network: before, samples: scaled });
    models.set_model(id, { network, ...bounds, output_value: labels });
    const model = models.get_model(id);
    if (!model || this.host.is_hidden(id)) return;
    const times = model.training_times + PASSES_PER_TRAINING;
    models.change_model(id, { training_times: times });
    this.host.report({ id, name: model.name, times, network, plot: dimension === 2 ? { samples, bounds } : undefined });
  }

  /** A new one where the layers have been set since the last training. */
  private network_to_train(id: string, dimension: number): string {
    const model = this.host.models.get_model(id);
    if (!model) throw domain_error('unknown_error');
    if (model.update && model.layer) {
      const network = to_network_text(Network.untrained([dimension, ...model.layer, CLASSES]));
      this.host.models.change_model(id, { network, update: false });
      return network;
    }
    if (!model.network) throw domain_error('initialization_error');
    if (network_of(model.network).input_size !== dimension) throw domain_error('input_tensor_number_error');
    return String(model.network);
  }

  private ask_worker(request: TrainingRequest) {
    this.worker ??= new Worker(new URL('./ml_worker.ts', import.meta.url), { type: 'module' });
    const { worker } = this;
    return new Promise<string>((resolve, reject) => {
      worker.onmessage = ({ data }: MessageEvent<string>) => resolve(data);
      worker.onerror = () => {
        this.end_worker();
        reject(domain_error('unknown_error'));
      };
      worker.postMessage(request);
    });
  }

  private end_worker() {
    this.worker?.terminate();
    this.worker = undefined;
  }
}

/** The auto player's networks, which are saved as objects, are none of the classifier's. */
function network_of(saved: unknown) {
  const network = typeof saved === 'string' ? read_network(saved) : undefined;
  if (!network) throw domain_error('unknown_error');
  return network;
}
