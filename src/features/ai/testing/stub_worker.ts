import { vi } from 'vitest';

/** Lets the workers made from now on run in this thread, each with a handler of its own. They answer in a later task. */
export function stub_worker<Request>(make_handler: () => (request: Request) => unknown) {
  class InlineWorker {
    onmessage?: (event: { data: unknown }) => void;
    onerror?: () => void;
    private readonly handle = make_handler();

    postMessage(request: Request) {
      setImmediate(() => {
        try {
          const data = this.handle(structuredClone(request));
          this.onmessage?.({ data });
        } catch {
          this.onerror?.();
        }
      });
    }

    terminate() {
      this.onmessage = undefined;
    }
  }
  vi.stubGlobal('Worker', InlineWorker);
}
