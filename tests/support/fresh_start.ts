import type { EvaluatedModules } from 'vite/module-runner';
import { vi } from 'vitest';

declare global {
  var __vitest_worker__: { evaluatedModules: EvaluatedModules };
}

// What the file before this one has left in their worker. Only packages stay loaded.
vi.useRealTimers();
vi.unstubAllGlobals();
vi.unstubAllEnvs();
// `vi.resetModules` would keep some mocks.
globalThis.__vitest_worker__.evaluatedModules.clear();
await globalThis.open_new_page?.();
