import { beforeEach, expect, test } from 'vitest';
import { iris_rows } from '../data/iris.ts';
import { type AILabModelRecord, data_state_of, type RowRange } from '../lab_models/model_record.ts';
import { predict } from '../lab_models/prediction.ts';
import { most_probable } from '../network/network.ts';
import { seed_random } from '../testing/seed_random.ts';
import { stub_worker } from '../testing/stub_worker.ts';
import { LabSession } from './lab_session.ts';
import { has_settled } from './lab_trainer.ts';
import { add_classification, add_feature, del_feature, set_cell } from './table_edits.ts';
import { create_cycle_handler } from './training_cycles.ts';

beforeEach(() => {
  seed_random(1);
  stub_worker(create_cycle_handler);
});

const unseen = iris_rows.filter((_, index) => index % 15 < 2);

function iris_session() {
  const session = new LabSession();
  const seen = iris_rows.filter((row) => !unseen.includes(row));
  const data = [0, 1, 2].map((one) => seen.filter(({ class_index }) => class_index === one).map(({ input }) => input));
  session.change_table({ features: ['a', 'b', 'c', 'd'], classifications: ['x', 'y', 'z'], data });
  return session;
}

/** Trains until it stops, and gives the epoch counts shown. */
function train(session: LabSession) {
  session.start_training();
  const counts: number[] = [];
  return new Promise<number[]>((resolve) => {
    const leave = session.subscribe(() => {
      counts.push(session.state.training.current_training_times);
      if (session.state.training.training_status === 'training') return;
      leave();
      resolve(counts);
    });
  });
}

test('an automatic training stops by itself, and its saved model knows flowers that it has not seen', async () => {
  const session = iris_session();
  await train(session);
  const { model_state } = new LabSession(session.get_save_info()).get_save_info();
  const right = unseen.filter(
    ({ input, class_index }) => most_probable(predict(model_state, input) ?? []) === class_index,
  );
  expect(unseen).toHaveLength(20);
  expect(right.length).toBeGreaterThanOrEqual(18);
});

test('a custom training counts its epochs, and goes on from there', async () => {
  const session = iris_session();
  session.set_training({ is_custom_mode: true, num_training_iterations: 50 });
  const fives = (from: number) => Array.from({ length: 11 }, (_, index) => from + 5 * index);
  expect(await train(session)).toEqual(fives(0));
  expect(await train(session)).toEqual(fives(50));
});

test('a change of the table ends the training, and the reply under way is dropped', async () => {
  const session = iris_session();
  session.start_training();
  session.change_table(set_cell(session.table, { class_index: 0, row: 0, feature: 0 }, 100));
  const { state } = session;
  await new Promise(setImmediate);
  expect(session.state).toBe(state);
  expect([state.training.training_status, state.model.max[0]]).toEqual(['wait_start', 110]);
});

async function trained_session() {
  const session = iris_session();
  session.set_training({ is_custom_mode: true, num_training_iterations: 50 });
  await train(session);
  return session;
}

test.each<[string, (session: LabSession) => LabSession]>([
  [
    'a change in its table, a new column and a new class',
    (session) => {
      session.change_table(set_cell(session.table, { class_index: 0, row: 0, feature: 0 }, 100));
      session.change_table(add_feature(session.table, 'e'));
      session.change_table(add_classification(session.table, 'w'));
      return session;
    },
  ],
  [
    'another learning rate, and the start of a training',
    (session) => {
      session.reset_training();
      session.start_training();
      return session;
    },
  ],
  [
    'a program that has added rows',
    (session) => {
      const record = session.get_save_info();
      const data_state = { ...data_state_of(session.table.data), symbol_index: [[0, 0] satisfies RowRange] };
      return new LabSession({ ...record, data_state });
    },
  ],
])('a trained model is saved with all that it has learned after %s', async (_, change) => {
  const session = await trained_session();
  const answers = ({ model_state }: AILabModelRecord) => unseen.map(({ input }) => predict(model_state, input));
  const before = answers(session.get_save_info());
  const changed = change(session);
  expect(answers(changed.get_save_info())).toEqual(before);
  changed.dispose();
});

test('a model whose table has lost a column is untrained, and answers nothing', async () => {
  const session = await trained_session();
  session.change_table(del_feature(session.table, 0));
  const { model_state, training_state } = session.get_save_info();
  expect([predict(model_state, [1, 2, 3]), training_state.training_started_at]).toEqual([undefined, undefined]);
});

test('a model saved during a training opens as a stopped one without edits', () => {
  const session = iris_session();
  session.start_training();
  const { state } = new LabSession(session.get_save_info());
  session.dispose();
  expect([state.training.training_status, state.has_unsaved_edits]).toEqual(['stopped', false]);
});

test.each([
  ['at its goal', 1, { accuracy: 0.95, loss: 0.05 }, true],
  ['flat for 101 cycles', 100, { accuracy: 0.5, loss: 0.5 }, false],
  ['flat for 102 cycles', 101, { accuracy: 0.5, loss: 0.5 }, true],
  ['with a loss that still falls', 101, { accuracy: 0.5, loss: 0.499 }, false],
])('a training %s has settled: %#', (_, cycles, last, is_settled) => {
  expect(has_settled([...Array(cycles).fill({ accuracy: 0.5, loss: 0.5 }), last])).toBe(is_settled);
});
