import { expect, test } from 'vitest';
import { DetectGrade, judge_browser, judge_network, judge_system } from './environment_judges.ts';

const { GOOD, WELL, BAD } = DetectGrade;

test.each([
  [-1, BAD, undefined],
  [0, BAD, undefined],
  [499, BAD, '499KB/s'],
  [500, WELL, '500KB/s'],
  [1024, WELL, '1024KB/s'],
  [1025, WELL, '1.0MB/s'],
  [2048, GOOD, '2.0MB/s'],
])('a speed of %d has the grade %d', (speed, grade, shown) => {
  const { value, ...judged } = judge_network(speed);
  expect([judged.grade, value]).toEqual([grade, shown]);
});

test('only a recent Chrome is good', () => {
  expect([0, 48, 49, 57, 58].map((version) => judge_browser(version).grade)).toEqual([BAD, BAD, WELL, WELL, GOOD]);
});

test.each([
  ['(Windows NT 10.0; Win64; x64)', 'Windows 10x64'],
  ['(Macintosh; Intel Mac OS X 10_15_7)', 'Mac OS10.15.7'],
  ['(iPad; Macintosh; CPU OS 12_2_1)', 'iOS'],
  ['(Linux; Android 12)', 'Android OS'],
  ['(Unheard of)', ''],
])('the system %s is called "%s"', (user_agent, name) => {
  expect(judge_system('ELSE', user_agent).value).toBe(name);
});
