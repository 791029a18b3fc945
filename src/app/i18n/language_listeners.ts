type Listener = (code: string) => unknown;

const listeners: Listener[] = [];

/** For parts that keep texts of their own: they are told of each switch once the new texts are there. */
export function on_language_change(listener: Listener) {
  listeners.push(listener);
}

/** Tells all parts one after another; one that fails does not keep the others from the new language. */
export async function tell_language_change(code: string) {
  for (const listener of listeners) {
    try {
      await listener(code);
    } catch (error) {
      console.error(error);
    }
  }
}
