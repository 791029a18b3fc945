import { RunMemory } from '../run/run_memory.ts';
import type { CreateBody } from '../run/thread.ts';
import type { ScriptText } from './script_writer.ts';

type Factory = (...constants: unknown[]) => CreateBody;

/** A translated text, and the function last made from it. */
type Translation = { factory: Factory; constants: readonly unknown[]; create_body: CreateBody };

/** Turns texts of scripts into functions, and remembers them, so that a second start translates nothing. */
export class ScriptFunctions {
  readonly #on_translate: (text: string) => void;
  readonly #translations = new RunMemory<Translation>();

  constructor(on_translate: (text: string) => void) {
    this.#on_translate = on_translate;
  }

  begin_run() {
    this.#translations.begin_run();
  }

  create({ text, constants }: ScriptText): CreateBody {
    const known = this.#translations.get(text);
    // Actors with the same script share one function, and so do the runs of a program: it stays as quick as it got.
    if (known?.constants.every((constant, i) => constant === constants[i])) return known.create_body;
    const factory = known?.factory ?? this.#translate(text, constants.length);
    const create_body = factory(...constants);
    this.#translations.set(text, { factory, constants, create_body });
    return create_body;
  }

  #translate(text: string, constant_count: number): Factory {
    this.#on_translate(text);
    const names = Array.from({ length: constant_count }, (_, i) => `k${i}`);
    // The text holds templates and numbers only; see ScriptText.
    return new Function(...names, text) as Factory;
  }
}
