import type { EvaluatedModuleNode, EvaluatedModules } from 'vite/module-runner';
import { vi } from 'vitest';

declare global {
  var __vitest_worker__: { evaluatedModules: EvaluatedModules };
}

const is_mock = ({ id, meta }: EvaluatedModuleNode) =>
  id.startsWith('mock:') || (meta !== undefined && 'mockedModule' in meta);

// What the file before this one has left in their worker. Only packages stay loaded.
vi.useRealTimers();
vi.unstubAllGlobals();
vi.unstubAllEnvs();
// Modules start afresh from the code that the worker has already: to ask for it again takes longer than to run it.
vi.resetModules();
// It would keep mocks.
const { idToModuleMap, urlToIdModuleMap } = globalThis.__vitest_worker__.evaluatedModules;
for (const modules of [idToModuleMap, urlToIdModuleMap])
  for (const [key, module] of modules) if (is_mock(module)) modules.delete(key);
await globalThis.open_new_page?.();
