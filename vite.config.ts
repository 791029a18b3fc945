import react from '@vitejs/plugin-react';
import { defineConfig } from 'vitest/config';

export default defineConfig({
  base: './',
  publicDir: 'resources',
  plugins: [react()],
  build: {
    outDir: 'build/page',
    target: 'es2022',
    assetsInlineLimit: 0,
  },
  worker: { format: 'es' },
  test: {
    include: ['**/*.test.{ts,tsx}'],
    exclude: ['node_modules', 'build'],
    environment: 'node',
    passWithNoTests: true,
  },
});
