// @vitest-environment page
import { beforeEach, expect, test, vi } from 'vitest';
import { note, open_theatre, start } from '#runtime/testing/theatre.ts';
import { get_question, hide_ask_wrap } from '#stage/panel/question_state.ts';
import { block, entity, text } from '#vorn/testing';
import { dialog_pages } from './dialog_pages.ts';

vi.spyOn(console, 'error').mockImplementation(() => {});
vi.useFakeTimers({ toFake: ['performance'] });
const theatre = open_theatre();
for (const id of ['cat', 'dog']) theatre.add_actor(id).set_visible(false);
beforeEach(hide_ask_wrap);

const ask = (question: string) => block('self_ask', { text: text(question) });
const answer = block('get_answer');

function begin_asking() {
  const with_4 = block('math_arithmetic', { A: answer, OP: 'ADD', B: 4 });
  theatre.begin([
    entity('cat', [start, note(answer), ask('cat?'), note(with_4)]),
    entity('dog', [start, ask('dog?'), note(answer)]),
  ]);
  theatre.pass_frames(2);
}

test('two actors that ask at once are answered one after the other', () => {
  begin_asking();
  expect(get_question()?.text).toBe('cat?');
  get_question()?.on_answer('007');
  expect(get_question()?.text).toBe('dog?');
  theatre.pass_frames(2);
  expect(theatre.noted()).toEqual(['', '0074']);
  get_question()?.on_answer(3);
  theatre.pass_frames(2);
  expect(theatre.noted()).toEqual(['', '0074', 3]);
  theatre.manager.stop();
});

test('an answer to the run before is no answer to this one', () => {
  begin_asking();
  const old = get_question();
  begin_asking();
  const current = get_question();
  old?.on_answer('late');
  theatre.pass_frames(3);
  expect(theatre.noted()).toEqual(['']);
  expect(get_question()).toBe(current);
  theatre.manager.stop();
});

test('the questions of stopped scripts go, whether they are open or waiting', () => {
  const stop_others = block('stop', { scope: '2' });
  theatre.begin([
    entity('cat', [start, ask('open')], [start, ask('waiting')], [start, block('wait', { time: 0.1 }), stop_others]),
    entity('dog', [start, ask('dog?'), note(answer)]),
  ]);
  theatre.pass_frames(2);
  expect(get_question()?.text).toBe('open');
  theatre.pass_frames(10);
  expect(get_question()?.text).toBe('dog?');
  get_question()?.on_answer('woof');
  theatre.pass_frames(2);
  expect(theatre.noted()).toEqual(['woof']);
  theatre.manager.stop();
});

test('timed words go with their script, and leave those that have taken their place', () => {
  const bubbles = theatre.stage.components.get_actor_dialog_manager();
  const removed = vi.spyOn(bubbles, 'destroy_actor_dialog');
  vi.spyOn(bubbles, 'load_actor_dialog').mockReturnValue(undefined); // there is no canvas here
  const say = (words: string, time: number) => block('self_dialog', { type: 'say', text: text(words), time });
  const wait = (time: number) => block('wait', { time });
  const stop_others = block('stop', { scope: '2' });
  theatre.begin([
    entity('cat', [start, say('one', 0.1)], [start, wait(0.05), say('two', 0.1), note('said')]),
    entity('dog', [start, say('stopped', 9)], [start, wait(0.3), stop_others]),
  ]);
  theatre.pass_frames(9);
  expect([removed.mock.calls, theatre.noted()]).toEqual([[], []]);
  theatre.pass_frames(4);
  expect([removed.mock.calls, theatre.noted()]).toEqual([[['cat']], ['said']]);
  theatre.pass_frames(10);
  expect(removed.mock.calls).toEqual([['cat'], ['dog']]);
  theatre.manager.stop();
});

test('a scene cannot ask', () => {
  expect(theatre.run('scene', [ask('?')])).toBe('use_actor_blocks_in_scene');
});

test.each([
  ['', [' ']],
  ['short', ['short']],
  ['0123456789abcdefg', ['0123456789\nabcdefg']],
  ['the cat went home', ['the cat\nwent home']],
  ['the moth went to the moon', ['the moth\nwent to…', 'the moon']],
  ['飞蛾爱月亮飞蛾爱月亮飞蛾', ['飞蛾爱月亮飞蛾爱月亮\n飞蛾']],
  ['abcdefghijklmnopqrstuvwxyz', ['abcdefghij-\nklmnopq-…', 'rstuvwxyz']],
])('%j is read in pages of two lines', (content, pages) => {
  expect(dialog_pages(content, 100, (part) => part.length * 10)).toEqual(pages);
});
