import { resolve } from 'node:path';
import { defineConfig } from 'vite';

/** The page that makes a phone a gamepad. It has a folder of its own: phones can fetch nothing else. */
export default defineConfig({
  root: 'services/phone_controller/page',
  base: './',
  build: { outDir: resolve('build/page/phone'), emptyOutDir: true, target: 'es2020' },
});
