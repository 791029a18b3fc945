import type { CreateBody } from '../run/thread.ts';
import type { ScriptText } from './script_writer.ts';

type Factory = (...constants: unknown[]) => CreateBody;

/** A translated text, and the function last made from it. */
type Translation = { factory: Factory; constants: readonly unknown[]; create_body: CreateBody };

/** Turns texts of scripts into functions, and remembers them, so that a second start translates nothing. */
export class ScriptFunctions {
  readonly #on_translate: (text: string) => void;
  #recent = new Map<string, Translation>();
  /** Functions of the run before. What the present run doesn't use again is forgotten after it. */
  #former = new Map<string, Translation>();

  constructor(on_translate: (text: string) => void) {
    this.#on_translate = on_translate;
  }

  begin_run() {
    this.#former = this.#recent;
    this.#recent = new Map();
  }

  create({ text, constants }: ScriptText): CreateBody {
    const known = this.#recent.get(text) ?? this.#former.get(text);
    const factory = known?.factory ?? this.#translate(text, constants.length);
    // Actors with the same script share one function.
    const is_same = known?.constants.every((constant, i) => constant === constants[i]);
    const create_body = known && is_same ? known.create_body : factory(...constants);
    this.#recent.set(text, { factory, constants, create_body });
    return create_body;
  }

  #translate(text: string, constant_count: number): Factory {
    this.#on_translate(text);
    const names = Array.from({ length: constant_count }, (_, i) => `k${i}`);
    // The text holds templates and numbers only; see ScriptText.
    return new Function(...names, text) as Factory;
  }
}
