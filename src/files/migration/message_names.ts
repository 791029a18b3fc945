import { LETTERS } from '#document/naming/name_rules.ts';

const MAX_LENGTH = 20;

const FORBIDDEN = new RegExp(String.raw`[^${LETTERS}0-9()（）\-_]`, 'gu');
const allowed_part = (text: string) => text.replace(FORBIDDEN, '');
const clean = (name: string) => allowed_part(name).slice(0, MAX_LENGTH);

/**
 * New names for the messages whose old ones are not allowed any more. Two messages never get the same name, or each
 * would start the scripts of the other. `prefix` and a number name those of which nothing is left.
 */
export function rename_messages(messages: Iterable<string>, prefix: string): Map<string, string> {
  const names = [...messages];
  const taken = new Set(names.filter((name) => name && clean(name) === name));
  const renamed = new Map<string, string>();
  /** The next number for each text: thousands may be left with the same. */
  const numbers = new Map<string, number>();
  for (const name of names) {
    if (taken.has(name)) continue;
    const cleaned = clean(name);
    let free = cleaned;
    let number = numbers.get(cleaned) ?? 1;
    for (; !free || taken.has(free); number += 1) {
      free = (cleaned || prefix).slice(0, MAX_LENGTH - String(number).length) + number;
    }
    numbers.set(cleaned, number);
    taken.add(free);
    renamed.set(name, free);
  }
  return renamed;
}

const MESSAGES = '[type=broadcast_input] > field, [type=broadcast_input] + [type=shadow_text] > value > shadow > field';

/** The fields of the texts that are typed into a join, also into those inside it. */
const typed_into = (join: Element): Element[] =>
  [...join.querySelectorAll(':scope > value > :is([type=text], [type=shadow_text], [type=text_join])')].flatMap(
    (part) => (part.getAttribute('type') === 'text' ? [...part.children] : typed_into(part)),
  );

/**
 * Gives the messages in the scripts their new names, also where a text that lies over the menu says one. One that is put
 * together when the program runs ("level " and a number) loses what the names have lost.
 */
export function apply_message_names(scripts: Element, renamed: Map<string, string>) {
  for (const field of scripts.querySelectorAll(MESSAGES)) {
    const name = renamed.get(field.textContent ?? '');
    if (name) field.textContent = name;
  }
  for (const join of scripts.querySelectorAll('[type=broadcast_input] + [type=text_join]'))
    for (const field of typed_into(join)) field.textContent = allowed_part(field.textContent ?? '');
}
