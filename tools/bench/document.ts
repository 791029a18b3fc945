// How quickly one edit of a very large project reaches the store, from which the panels draw.
import { createServer } from 'vite';
import { tell } from './report.ts';

const vite = await createServer({
  server: { middlewareMode: true, watch: null },
  appType: 'custom',
  logLevel: 'error',
});
try {
  const { measure_edits } = await vite.ssrLoadModule('/tools/bench/measure_edits.ts');
  for (const [edit, median] of await measure_edits()) tell('document', 'an edit', median, edit);
} finally {
  await vite.close();
}
