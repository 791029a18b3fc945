import { beforeEach, describe, expect, test, vi } from 'vitest';
import { point_sets } from '../data/point_sets.ts';
import { MlModelManager } from '../models/ml_model_manager.ts';
import { stub_worker } from '../testing/stub_worker.ts';
import { MachineLearning, type TrainingReport } from './machine_learning.ts';
import { matrix_manager, sheet_of_points } from './matrix_manager.ts';
import { train_passes } from './training_passes.ts';

vi.mock('#runtime/functions/domain_error.ts', () => ({ domain_error: (id: string) => new Error(id) }));

const models = new MlModelManager();
const reports: TrainingReport[] = [];
const classifier = new MachineLearning({ models, is_hidden: () => false, report: (one) => reports.push(one) });

beforeEach(() => {
  stub_worker(() => train_passes);
  classifier.reset();
  reports.length = 0;
  models.load({ a: { id: 'a', name: 'A' }, b: { id: 'b', name: 'B' } });
});

function set_up(id: string, column: number[], labels: unknown[]) {
  classifier.set_input_tensor([column]);
  classifier.set_output_tensor(labels);
  classifier.set_layer(id, [0, 7.6, 2.5]);
}

test('trainings that wait keep their own samples and labels, and each counts', async () => {
  set_up('a', [0, 10], [1, '1']);
  const first = [classifier.train('a'), classifier.train('a')];
  set_up('b', [100, 200], ['cat', 'dog']);
  await Promise.all([...first, classifier.train('b')]);
  expect(models.get_saved()).toMatchObject({
    a: { layer: [1, 5, 3], min: [-1], max: [11], output_value: [1, '1'], training_times: 40 },
    b: { min: [90], max: [210], output_value: ['cat', 'dog'], training_times: 20 },
  });
  expect(reports.map(({ id, times }) => id + times)).toEqual(['a20', 'a40', 'b20']);
});

test('a failure of the worker ends that training only', async () => {
  stub_worker(() => () => expect.fail());
  set_up('a', [0, 10], [0, 1]);
  await expect(classifier.train('a')).rejects.toThrow('unknown_error');
  stub_worker(() => train_passes);
  await classifier.train('a');
  expect(reports).toHaveLength(1);
});

const then_train = (change: () => void) => async () => {
  set_up('a', [0, 10], [0, 1]);
  await classifier.train('a');
  change();
  await classifier.train('a');
};

test.each<[string, () => unknown]>([
  ['input_shape_error', () => classifier.set_input_tensor([[1], [1, 2]])],
  ['input_data_error', () => classifier.set_input_tensor([[1, '2']])],
  ['output_data_error', () => classifier.set_output_tensor([1, 2, 1, 3])],
  ['empty_input_tensor_error', () => classifier.train('a')],
  ['empty_model_error', () => classifier.predict('a', [1])],
  ['output_shape_error', then_train(() => classifier.set_output_tensor([0]))],
  [
    'input_tensor_number_error',
    then_train(() =>
      classifier.set_input_tensor([
        [0, 1],
        [0, 1],
      ]),
    ),
  ],
  ['predict_size_error', then_train(() => classifier.predict('a', [1, 2]))],
])('%s', (id, act) => expect((async () => act())()).rejects.toThrow(id));

describe('matrices', () => {
  test('give their rows and columns, with gaps where cells are empty', () => {
    const gaps = { id: 'gaps', name: 'Gaps', content: { A3: { v: 1 }, C3: { v: 3 }, AB1: { v: 'far' } } };
    matrix_manager.load(
      { gaps, points: { id: 'points', name: 'Points', content: sheet_of_points(point_sets.left_right) } },
      true,
    );
    expect([...matrix_manager.read_line('gaps', 'row', 3)]).toEqual([1, undefined, 3]);
    expect(matrix_manager.read_line('gaps', 'column', 28)).toEqual(['far']);
    expect(matrix_manager.read_line('points', 'column', 3)).toEqual([
      ...Array(21).fill('蓝点'),
      ...Array(19).fill('红点'),
    ]);
    expect(matrix_manager.read_line('constructor', 'row', 1)).toEqual([]);
  });

  test('have names of their own, from a project and from files', () => {
    matrix_manager.load({ a: { id: 'a', name: 'data', content: {} }, b: { id: 'b', name: 'data', content: {} } }, true);
    for (const file of ['da.ta.xlsx', '2020.xls']) matrix_manager.add_file(file, {});
    const names = Object.values(matrix_manager.get_saved()).map(({ name }) => name);
    expect(names).toEqual(['data', 'data1', 'data2', 'matrix_dialog/default_name2020']);
  });
});
