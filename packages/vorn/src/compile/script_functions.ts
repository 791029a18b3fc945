import { VornFault } from '../errors.ts';
import type { Logger } from '../logger.ts';
import { RunMemory } from '../run/run_memory.ts';
import type { CreateBody } from '../run/thread.ts';
import type { ScriptText } from './script_writer.ts';

type Factory = (...constants: unknown[]) => CreateBody;

/** A translated text, and the function last made from it. */
type Translation = { factory: Factory; constants: readonly unknown[]; create_body: CreateBody };

/** Turns texts of scripts into functions, and remembers them, so that a second start translates nothing. */
export class ScriptFunctions {
  readonly #logger: Logger;
  readonly #is_text_logged: () => boolean;
  readonly #translations = new RunMemory<Translation>();

  constructor(logger: Logger, is_text_logged: () => boolean) {
    this.#logger = logger;
    this.#is_text_logged = is_text_logged;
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
    if (this.#is_text_logged()) this.#logger.debug(text);
    const names = Array.from({ length: constant_count }, (_, i) => `k${i}`);
    // The text holds templates and numbers only; see ScriptText.
    try {
      return new Function(...names, text) as Factory;
    } catch (error) {
      // The page forbids it, or blocks are nested deeper than JavaScript can read.
      this.#logger.error(error);
      throw new VornFault(['VORN.COMPILER.SYSTEM', 'constructed_bad_code']);
    }
  }
}
