/** A model of the AI lab as the project's key `ai_lab` holds it. */
import * as z from 'zod';
import { number_in_text } from '../data/number_text.ts';

export const RANGE_FEATURE_COUNT = [1, 4] as const;
export const RANGE_CLASS_COUNT = [2, 4] as const;
/** Every class has so many rows, and needs so many filled ones for a training. */
export const MIN_ROWS = 5;

export const ModelType = { IMG: 0, DATA: 1 } as const;

/** A number, or a text: being typed, imported such as "4kg", or empty. */
export type Cell = number | string;
/** Per class its rows, each with a cell per feature. */
export type TableData = Cell[][][];

/** The first and the last of some rows. */
export type RowRange = [first: number, last: number];
export const NO_ROWS: RowRange = [-1, -1];

/** Blocks keep the names joined by commas, in an XML attribute, which has no line breaks or tabs. */
export const without_commas = (name: string) => name.replace(/\r\n|[,\r\n\t]/g, ' ');

const names = z.array(z.coerce.string().transform(without_commas)).min(1);

const model_state = z.object({
  id: z.string().optional(),
  model_name: z.coerce.string(),
  model_type: z.number().catch(ModelType.IMG),
  features: names,
  classifications: names,
  hidden_layers: z.array(z.int().min(1).max(5)).min(1).max(4).catch([4, 4]),
  /** The JSON text of the network, none before it is trained, and the bounds by which its inputs are scaled. */
  net: z.string().optional().catch(undefined),
  max: z.array(z.number().catch(-Infinity)).catch([]),
  min: z.array(z.number().catch(Infinity)).catch([]),
});

const training_state = z.object({
  is_custom_mode: z.boolean().catch(false),
  training_status: z.enum(['wait_start', 'training', 'stopped']).catch('wait_start'),
  /** An ISO date. */
  training_started_at: z.string().optional().catch(undefined),
  num_training_iterations: z.number().positive().catch(100),
  learning_rate: z.number().positive().catch(0.03),
  current_training_times: z.number().catch(0),
  current_acc: z.number().catch(0),
  current_loss: z.number().catch(0),
});

export type ModelState = z.infer<typeof model_state>;
export type TrainingState = z.infer<typeof training_state>;

export const untrained = (): TrainingState => training_state.parse({});

type DataState = {
  data: TableData;
  valid_rows: number[][];
  should_hightlight: boolean;
  /** Per class, the rows that blocks have added since the model was saved. */
  symbol_index: RowRange[];
};

export type AILabModelRecord = {
  model_state: ModelState;
  training_state: TrainingState;
  /** Absent while the table has not been fetched from `data_url`. */
  data_state?: DataState;
  data_url?: string;
};

const saved_record = z.object({
  model_state,
  training_state: training_state.catch(untrained),
  data_state: z.object({ data: z.unknown() }).optional().catch(undefined),
  data_url: z.string().optional().catch(undefined),
});

export const empty_row = (feature_count: number) => Array<Cell>(feature_count).fill('');

/** With empty rows after them, where they are too few. */
export const fill_up = (rows: Cell[][], feature_count: number) => [
  ...rows,
  ...Array.from({ length: MIN_ROWS - rows.length }, () => empty_row(feature_count)),
];

const saved_table = z.array(z.array(z.array(z.union([z.number(), z.string()]).catch(''))));

function in_shape(data: TableData, { features, classifications }: ModelState): TableData {
  return classifications.map((_, class_index) => {
    const rows = (data[class_index] ?? []).map((row) => features.map((_, feature) => row[feature] ?? ''));
    return fill_up(rows, features.length);
  });
}

/** A saved table in the shape of its model. Throws for what is no table. */
export const read_table = (saved: unknown, model: ModelState) => in_shape(saved_table.parse(saved), model);

export const empty_table = (model: ModelState) => in_shape([], model);

export const cell_number = (cell: Cell) => (typeof cell === 'number' ? cell : number_in_text(cell));

export const is_valid_row = (row: Cell[]) => row.every((cell) => Number.isFinite(cell_number(cell)));

export const is_used_row = (row: Cell[]) => row.some((cell) => cell !== '');

export const data_state_of = (data: TableData): DataState => ({
  data,
  valid_rows: data.map((rows) => rows.flatMap((row, index) => (is_valid_row(row) ? index : []))),
  should_hightlight: false,
  symbol_index: data.map(() => NO_ROWS),
});

/** Nothing for what is no model. */
export function read_model_record(saved: unknown): AILabModelRecord | undefined {
  const { data } = saved_record.safeParse(saved);
  if (!data) return undefined;
  const { data_state, data_url, ...record } = data;
  const { training_status, training_started_at } = record.training_state;
  // Older files hold random weights for a model that has never been trained.
  if (training_status === 'wait_start' && !training_started_at) record.model_state.net = undefined;
  // A cloud save leaves the table in the project, and puts it at the URL as well.
  const table = saved_table.safeParse(data_state?.data).data;
  if (!table && data_url) return { ...record, data_url };
  return { ...record, data_state: data_state_of(in_shape(table ?? [], record.model_state)) };
}

/** Puts each class's added rows after the last row that is in use, and notes where they are. */
export function merge_added_rows(data: TableData, added: number[][][]): DataState {
  const merged = data.map((rows, class_index) => {
    const extra = added[class_index] ?? [];
    const first = rows.findLastIndex(is_used_row) + 1;
    const range: RowRange = extra.length > 0 ? [first, first + extra.length - 1] : NO_ROWS;
    return { rows: [...rows.slice(0, first), ...extra, ...rows.slice(first + extra.length)], range };
  });
  return { ...data_state_of(merged.map(({ rows }) => rows)), symbol_index: merged.map(({ range }) => range) };
}
