import type { FunctionTable } from './function_parts.ts';

/** For blocks whose feature is not built yet: scripts go on past the statements, and reporters give a fixed value. */
export const waiting_functions = (statements: string[], reporters: Record<string, unknown> = {}): FunctionTable => ({
  ...Object.fromEntries(statements.map((type) => [type, () => undefined])),
  ...Object.fromEntries(Object.entries(reporters).map(([type, value]) => [type, () => value])),
});
