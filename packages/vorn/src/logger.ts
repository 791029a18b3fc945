export type Logger = Record<'fatal' | 'error' | 'warn' | 'info' | 'debug' | 'trace', (...message: unknown[]) => void>;
