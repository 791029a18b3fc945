import { lab_text } from '../ai_text.ts';
import { iris_rows } from '../data/iris.ts';
import { point_sets } from '../data/point_sets.ts';
import type { Cell } from '../lab_models/model_record.ts';
import type { Sample } from '../network/trainer.ts';

type AILabDataSet = {
  name: string;
  classifications: string[];
  samples: Sample[];
  /** Made up to show how a network learns, not measured. */
  is_demo: boolean;
};

const POINTS = ['blue_point', 'red_point'];

const data_sets: [name: string, samples: Sample[], classes: string[]][] = [
  ['up_down_matrix', point_sets.up_down, POINTS],
  ['rotation_matrix', point_sets.spiral, POINTS],
  ['left_right_matrix', point_sets.left_right, POINTS],
  ['round_matrix', point_sets.round, POINTS],
  ['iris_data_set', iris_rows, ['iris_setosa', 'iris_versicolour', 'iris_virginica']],
];

/** In the language shown. */
export const get_data_sets = (): AILabDataSet[] =>
  data_sets.map(([name, samples, classes]) => ({
    name: lab_text(name),
    classifications: classes.map((id) => lab_text(id)),
    samples,
    is_demo: classes === POINTS,
  }));

/** As a spreadsheet would hold it: the features, then the class. */
export const rows_of = ({ samples, classifications }: AILabDataSet): Cell[][] =>
  samples.map(({ input, class_index }) => [...input, classifications[class_index] ?? '']);
