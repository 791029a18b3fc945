import react from '@vitejs/plugin-react';
import type { Plugin } from 'vite';
import { defineConfig } from 'vitest/config';
import { dev_pages } from './tools/dev_pages.ts';
import { light_start } from './tools/light_start.ts';

const list_pages: Plugin = {
  name: 'list-pages',
  configureServer(server) {
    const print_urls = server.printUrls;
    server.printUrls = () => {
      print_urls();
      for (const page of dev_pages) server.config.logger.info(`  ➜  ${server.resolvedUrls?.local[0]}${page}`);
    };
  },
};

export default defineConfig(({ mode }) => ({
  base: './',
  publicDir: 'resources',
  plugins: [react(), list_pages, ...(mode === 'pages' ? [] : [light_start])],
  define: { BUILD_TIMESTAMP: JSON.stringify(String(Date.now())) },
  build: {
    outDir: mode === 'pages' ? 'build/dev' : 'build/page',
    copyPublicDir: mode !== 'pages',
    target: 'es2022',
    manifest: 'assets/manifest.json',
    assetsInlineLimit: 0,
    chunkSizeWarningLimit: 4000,
    rolldownOptions: { input: mode === 'pages' ? dev_pages : 'index.html' },
  },
  worker: { format: 'es' },
  test: {
    testTimeout: 20_000,
    pool: 'threads',
    experimental: { fsModuleCache: true },
    projects: [
      {
        extends: true,
        test: {
          name: 'unit',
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
          globalSetup: 'tests/browser_setup.ts',
          testTimeout: 60_000,
        },
      },
    ],
  },
}));
