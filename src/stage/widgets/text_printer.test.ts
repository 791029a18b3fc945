import { expect, test } from 'vitest';
import { type PrintClock, TextPrinter } from './text_printer.ts';

/** A clock that the test moves by hand. */
function hand_clock() {
  const ticks = new Set<Parameters<PrintClock['add']>[0]>();
  const clock: PrintClock = { add: (tick) => ticks.add(tick), remove: (tick) => ticks.delete(tick) };
  return { clock, pass: (elapsedMS: number) => ticks.forEach((tick) => void tick({ elapsedMS })) };
}

test('pages are written letter by letter, the next one after the one before is released', () => {
  const { clock, pass } = hand_clock();
  const printer = new TextPrinter(clock);
  let shown = '';
  const done: string[] = [];
  for (const content of ['moth', 'moon']) {
    printer.add_task({
      content,
      print: (text) => {
        shown = text;
      },
      on_complete: () => done.push(content),
    });
  }
  pass(50);
  pass(50);
  expect(shown).toBe('mo');
  printer.finish();
  pass(1000);
  expect([shown, done]).toEqual(['moth', ['moth']]);
  printer.release();
  pass(100);
  pass(0);
  expect(shown).toBe('moo');
  printer.clear();
  pass(1000);
  expect([shown, done]).toEqual(['moo', ['moth']]);
});
