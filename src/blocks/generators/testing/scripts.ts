/** Small scripts for tests of generated text. */
import { escape_xml } from '#app/utils/texts.ts';
import { Plyk, Workspace } from '#plyk';

/** Under `fields` their values; under `next` the block below; any other key is an input, which a number fills too. */
type Parts = { fields?: Record<string, string>; mutation?: string; next?: string } & Record<string, unknown>;

export function block(type: string, { fields = {}, mutation = '', next, ...inputs }: Parts = {}): string {
  const content = [
    mutation,
    ...Object.entries(fields).map(([name, value]) => `<field name="${name}">${escape_xml(value)}</field>`),
    ...Object.entries(inputs).map(([name, inside]) => {
      const tag = /^(DO\d*|ELSE|STACK)$/.test(name) ? 'statement' : 'value';
      const xml = typeof inside === 'number' ? block('math_number', { fields: { NUM: String(inside) } }) : inside;
      return `<${tag} name="${name}">${xml}</${tag}>`;
    }),
    next ? `<next>${next}</next>` : '',
  ];
  return `<block type="${type}">${content.join('')}</block>`;
}

export const text = (value: string) => block('text', { fields: { TEXT: value } });

export function workspace_of(...scripts: string[]) {
  const workspace = new Workspace();
  for (const [index, xml] of scripts.entries()) {
    Plyk.xml.dom_to_block(Plyk.xml.text_to_dom(xml), workspace).move_to(10, 100 * index);
  }
  return workspace;
}
