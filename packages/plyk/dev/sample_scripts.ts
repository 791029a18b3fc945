/*
 * Builds the XML text of the scripts that the page opens with and the benchmark copies. A block
 * starts from its toolbox content in block_xml, and the text of other blocks is spliced into it,
 * so scripts are put together from the inside out. This is string work at module load; the types
 * need to be defined only when the text is loaded.
 */
import { block_xml } from './sample_blocks.ts';

type Content = {
  /**
   * Needs a leading space, since it goes straight after the quote that closes the type; at
   * supplies one.
   */
  attributes?: string;
  mutation?: string;
  /**
   * A slot name that the block's content lacks is passed over without an error.
   */
  values?: Record<string, string>;
  inside?: Record<string, string>;
};

/** A block as its toolbox has it, with other blocks over its slots and in its mouths. */
function block(type: string, { attributes = '', mutation = '', values = {}, inside = {} }: Content = {}) {
  let content = block_xml[type] ?? '';
  for (const [name, covering] of Object.entries(values)) {
    content = content.replace(new RegExp(`(<value name="${name}">.*?)(</value>)`), `$1${covering}$2`);
  }
  for (const [name, steps] of Object.entries(inside)) content += `<statement name="${name}">${steps}</statement>`;
  return `<block type="${type}"${attributes}>${mutation}${content}</block>`;
}

/** One below the other. */
const chain = (...blocks: string[]) =>
  blocks.reduceRight((below, above) => above.replace(/<\/block>$/, `<next>${below}</next></block>`));

const at = (x: number, y: number) => ({ attributes: ` x="${x}" y="${y}"` });

const branches = block('controls_if', {
  mutation: '<mutation else="1"/>',
  values: { IF0: block('bump') },
  inside: {
    DO0: chain(block('change_variable'), block('play_audio'), block('self_broadcast')),
    ELSE: block('set_costume'),
  },
});

const game = chain(
  block('start_on_click', at(60, 40)),
  block('variables_set'),
  block('repeat_forever', {
    inside: {
      DO: chain(
        block('self_go_forward'),
        branches,
        block('self_rotate', { values: { degrees: block('random') } }),
        block('wait'),
      ),
    },
  }),
);

const key = block('on_keydown', {
  ...at(520, 40),
  inside: {
    DO: chain(
      block('repeat_n_times', { inside: { DO: chain(block('change_variable'), block('set_pen_color')) } }),
      block('self_dialog'),
    ),
  },
});

const product = block('math_arithmetic', { values: { B: block('variables_get') } });
const sum = block('math_arithmetic', { values: { A: block('variables_get'), B: product } });
/**
 * Reporters nested in one another: variables_set holds sum, sum holds product, and product holds
 * variables_get.
 */
const nested = block('variables_set', { ...at(520, 360), values: { VALUE: sum } });

const compare = block('logic_compare', { values: { A: block('variables_get') } });
const condition = block('logic_operation', { values: { A: compare, B: block('logic_negate') } });
const until = block('repeat_forever_until', { ...at(520, 440), values: { condition } });

/**
 * The four places lie within 1000 by 600, the distance at which bench.ts sets its copies apart.
 */
export const sample_scripts = `<xml>${game}${key}${nested}${until}</xml>`;
