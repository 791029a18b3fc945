import react from '@vitejs/plugin-react';
import { defineConfig } from 'vitest/config';
import { TEST_LIMIT, WAIT_LIMIT } from './tests/support/limits.ts';
import { dev_pages } from './tools/dev_pages.ts';
import { dev_server } from './tools/dev_server.ts';
import { early_files } from './tools/early_files.ts';
import { light_start } from './tools/light_start.ts';
import { sandbox_script } from './tools/sandbox_script.ts';
import { SlowFirst } from './tools/slow_first.ts';

/** Beside the page the large libraries that it starts with: the browser parses files of their own side by side. */
const editor_files = { index: 'index.html', react: 'react-dom/client', plyk: 'packages/plyk/src/index.ts' };

/** Without these groups each page would load hundreds of small files, which takes longer than the editor's start. */
const dev_page_files = {
  groups: [
    { name: 'plyk', test: /packages.plyk.src/, priority: 1 },
    { name: 'shared', test: /[\\/](src|node_modules)[\\/]/, tags: ['$initial' as const] },
  ],
};

export default defineConfig(({ mode }) => ({
  base: './',
  publicDir: 'resources',
  plugins: [react(), sandbox_script, dev_server, ...(mode === 'pages' ? [] : [early_files, light_start])],
  define: { BUILD_TIMESTAMP: JSON.stringify(String(mode === 'production' ? Date.now() : 0)) },
  build: {
    outDir: mode === 'pages' ? 'build/dev' : 'build/page',
    copyPublicDir: mode !== 'pages',
    target: 'es2022',
    manifest: 'assets/manifest.json',
    assetsInlineLimit: 0,
    chunkSizeWarningLimit: 4000,
    rolldownOptions:
      mode === 'pages' ? { input: dev_pages, output: { codeSplitting: dev_page_files } } : { input: editor_files },
  },
  worker: { format: 'es' },
  test: {
    testTimeout: TEST_LIMIT,
    hookTimeout: TEST_LIMIT,
    expect: { poll: { timeout: WAIT_LIMIT } },
    // A list, to which a project adds its own; a single name would be replaced.
    setupFiles: ['tests/support/patience.ts'],
    pool: 'threads',
    sequence: { sequencer: SlowFirst },
    experimental: { fsModuleCache: true },
    projects: [
      {
        extends: true,
        test: {
          name: 'unit',
          // A worker takes longer to start than most files to run. `fresh_start.ts` comes first, so that each file finds
          // what it would in a worker of its own.
          isolate: false,
          sequence: { setupFiles: 'list' },
          alias: { 'vitest-environment-page': '/tests/support/page.ts' },
          setupFiles: ['tests/support/fresh_start.ts', 'src/start/store.ts', 'src/document/testing/idle_parts.ts'],
          include: ['**/*.test.{ts,tsx}'],
          exclude: ['**/node_modules/**', 'build/**', '**/*.browser.test.ts'],
        },
      },
      {
        extends: true,
        test: {
          name: 'browser',
          include: ['**/*.browser.test.ts'],
          exclude: ['**/node_modules/**', 'build/**'],
          globalSetup: 'tests/support/browser_setup.ts',
          // Each test has a page and services of its own, and a worker takes as long to start as a page. In a shared one,
          // `vi.mock` comes too late.
          isolate: false,
        },
      },
    ],
  },
}));
