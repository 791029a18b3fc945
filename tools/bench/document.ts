// How quickly one edit of a very large project reaches the store, from which the panels draw.
import { createServer } from 'vite';

const A_FRAME = 16;

const vite = await createServer({
  server: { middlewareMode: true, watch: null },
  appType: 'custom',
  logLevel: 'error',
});
try {
  const { measure_edits } = await vite.ssrLoadModule('/tools/bench/measure_edits.ts');
  for (const [edit, median] of await measure_edits()) {
    const is_met = median < A_FRAME;
    console.log(`${is_met ? 'ok    ' : 'SLOW  '}${edit.padEnd(28)}${median.toFixed(2).padStart(7)} ms`);
    if (!is_met) process.exitCode = 1;
  }
} finally {
  await vite.close();
}
