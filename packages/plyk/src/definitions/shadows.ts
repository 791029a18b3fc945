import { escape_text } from '../stored/xml_text.ts';

/** Shadows that a definition asks for by the kind of their field, as XML text with a start text. */
type Shadows = Record<string, (text: string) => string>;

export function init_shadows(root: { shadows: Shadows }) {
  root.shadows.math = (text) => `<shadow type='math_number'><field name='NUM'>${escape_text(text)}</field></shadow>`;
  root.shadows.text = (text) => `<shadow type='text'><field name='TEXT'>${escape_text(text)}</field></shadow>`;
}

export const shadows: Shadows = Object.create(null);
