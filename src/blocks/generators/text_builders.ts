/** The shapes of generated text. Both languages use the same ones. */

export const join_args = (args: string[]) => args.join(', ');

/** In single quotes: names of project things and values of menus. */
export const quote_plain = (text: string) => `'${text.replace(/[\\']/g, '\\$&').replaceAll('\n', '\\n')}'`;

/** A body becomes the last argument, a callback. */
export function statement_call(name: string, args: string[] = [], body = '') {
  return `Velmora.${name}(${join_args(body ? [...args, `function() {\n${body}}`] : args)})\n`;
}

export const reporter_call = (name: string, args: string[] = []) => `Tavlon.${name}(${join_args(args)})`;

/** A variable that a function sets is its own, unless a line says that it is everybody's. */
function global_line(parameters: string[], body: string) {
  const own_body = body.replace(/^( *)def .*(\n\1 .*)*/gm, '');
  const names = new Set([...own_body.matchAll(/^ *(\p{XID_Continue}+) = /gmu)].map(([, name = '']) => name));
  for (const parameter of parameters) names.delete(parameter.replace(/ .*/, ''));
  return names.size > 0 ? `${/^ */.exec(body)}global ${join_args([...names])}\n` : '';
}

export const python_def = (name: string, parameters: string[], body: string) =>
  `def ${name}(${join_args(parameters)}):\n${global_line(parameters, body)}${body}\n`;

/** Python needs a line in every body. */
export const python_body = (body: string, indent: string) =>
  /^\s*[^\s#]/m.test(body) ? body : `${body}${indent}pass\n`;

export const title_case = (text: string) => text.toLowerCase().replace(/(^| )\S/g, (start) => start.toUpperCase());

/** The prefix before every line; a line break that ends the text begins none. */
export const prefix_lines = (text: string, prefix: string) => prefix + text.replace(/\n(?!$)/g, `\n${prefix}`);

/** Two spaces before every line, and after a line break that ends the text. */
export const indent_all = (text: string) => `  ${text.replaceAll('\n', '\n  ')}`;

/** Two spaces before every line; empty lines are dropped. */
export const indent_filled_lines = (text: string) =>
  text
    .split('\n')
    .map((line) => line && `  ${line}\n`)
    .join('');
