// @vitest-environment page
import { beforeEach, expect, test, vi } from 'vitest';
import { handle_blur, handle_broken_image, handle_focus, handle_press } from './page_handlers.ts';

const reported = vi.hoisted(() => vi.fn());
vi.mock('#app/reports/analytics.ts', () => ({ report_click: reported }));
const end_debug = vi.hoisted(() => vi.fn());
vi.mock('#runtime/control/run_control.ts', () => ({ end_debug }));
beforeEach(() => void [reported, end_debug].map((mock) => mock.mockClear()));

test.each([
  ['<b data-report-click="outer"><i data-report-click="inner"><u id="x"></u></i></b>', ['inner'], true],
  ['<b data-run-control><i data-report-click="inner" id="x"></i></b>', ['inner'], false],
  ['<b id="x"></b>', [], true],
])('a press in %s reports %o and ends the run of a stack: %s', (html, labels, ends) => {
  document.body.innerHTML = html;
  handle_press(document.getElementById('x') as Element);
  expect(reported.mock.calls.flat()).toEqual(labels);
  expect(end_debug).toHaveBeenCalledTimes(ends ? 1 : 0);
});

test('a broken image is tried once on the backup host', () => {
  const image = { src: 'https://ocean.tavlon.example/a.png' };
  for (const _again of [1, 2]) handle_broken_image(image as never);
  expect(image.src).toBe('https://ocean-backup.tavlon.example/a.png');
  const set = vi.fn();
  handle_broken_image(
    Object.defineProperty({}, 'src', { get: () => 'https://static.velmora.example/a.png', set }) as never,
  );
  expect(set).not.toHaveBeenCalled();
});

test('a field that is entered is selected as a whole, but not when its row comes to another place', async () => {
  const field = document.body.appendChild(document.createElement('input'));
  const select = vi.spyOn(field, 'select');
  handle_focus(field);
  handle_blur(field);
  handle_focus(field);
  expect(select).toHaveBeenCalledTimes(1);
  handle_blur(field);
  await Promise.resolve();
  handle_focus(field);
  expect(select).toHaveBeenCalledTimes(2);
});
