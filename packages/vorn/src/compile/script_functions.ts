import { VornFault } from '../errors.ts';
import type { Logger } from '../logger.ts';
import { RunMemory } from '../run/run_memory.ts';
import type { CreateBody } from '../run/thread.ts';
import type { ScriptText } from './script_writer.ts';

type Factory = (...constants: unknown[]) => CreateBody;

/** A translated text, and the function last made from it. */
type Translation = { text: string; factory: Factory; constants: readonly unknown[]; create_body: CreateBody };

/** Turns texts of scripts into functions, and remembers them, so that a second start translates nothing. */
export class ScriptFunctions {
  private readonly logger: Logger;
  private readonly is_text_logged: () => boolean;
  private readonly by_text = new RunMemory<Translation>();
  /** By the id of the first block: comparing a text with its former self is quicker than looking it up. */
  private readonly by_place = new RunMemory<Translation>();

  constructor(logger: Logger, is_text_logged: () => boolean) {
    this.logger = logger;
    this.is_text_logged = is_text_logged;
  }

  begin_run() {
    this.by_text.begin_run();
    this.by_place.begin_run();
  }

  create({ text, constants, blocks: [first] }: ScriptText): CreateBody {
    const place = first?.id ?? '';
    const former = this.by_place.get(place);
    const known = former?.text === text ? former : this.by_text.get(text);
    // Actors with the same script share one function, and so do the runs of a program: it stays as quick as it got.
    if (known?.constants.every((constant, i) => constant === constants[i])) {
      if (known !== former) this.by_place.set(place, known);
      return known.create_body;
    }
    const factory = known?.factory ?? this.translate(text, constants.length);
    const translation = { text, factory, constants, create_body: factory(...constants) };
    this.by_text.set(text, translation);
    this.by_place.set(place, translation);
    return translation.create_body;
  }

  private translate(text: string, constant_count: number): Factory {
    if (this.is_text_logged()) this.logger.debug(text);
    const names = Array.from({ length: constant_count }, (_, i) => `k${i}`);
    // The text holds templates and numbers only; see ScriptText.
    try {
      return new Function(...names, text) as Factory;
    } catch (error) {
      // The page forbids it, or blocks are nested deeper than JavaScript can read.
      this.logger.error(error);
      throw new VornFault(['VORN.COMPILER.SYSTEM', 'constructed_bad_code']);
    }
  }
}
