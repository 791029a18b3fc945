import type { CreateBody } from '../run/thread.ts';
import type { ScriptText } from './script_writer.ts';

type Factory = (...constants: unknown[]) => CreateBody;

/** Turns texts of scripts into functions, and remembers them, so that a second start translates nothing. */
export class ScriptFunctions {
  #recent = new Map<string, Factory>();
  /** Functions of the run before. What the present run doesn't use again is forgotten after it. */
  #former = new Map<string, Factory>();

  begin_run() {
    this.#former = this.#recent;
    this.#recent = new Map();
  }

  create({ text, constants }: ScriptText): CreateBody {
    let factory = this.#recent.get(text);
    if (!factory) {
      factory = this.#former.get(text) ?? translate(text, constants.length);
      this.#recent.set(text, factory);
    }
    return factory(...constants);
  }
}

function translate(text: string, constant_count: number): Factory {
  const names = Array.from({ length: constant_count }, (_, i) => `k${i}`);
  // The text holds templates and numbers only; see ScriptText.
  return new Function(...names, text) as Factory;
}
