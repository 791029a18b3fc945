import {
  type BlockReader,
  type ConverterTable,
  EMPTY_TEXT,
  input,
  quoted,
  statement,
  unless_unset,
  with_callback,
} from '../converter_table.ts';
import { actor, first_actor_name } from '../project_names.ts';
import { indent_filled_lines, python_def, quote_plain } from '../text_builders.ts';

const condition = input('condition', 'false', 'False');

const tell = (name: string) => ({
  js: with_callback(name, quoted(actor('sprite'))),
  py(read: BlockReader) {
    const told = quote_plain(actor('sprite')(read) || first_actor_name());
    return `${python_def(name, [`name_ = ${told}`], indent_filled_lines(read.body()))}${name}()\n`;
  },
});

export const control_converters: ConverterTable = {
  repeat_forever: {
    js: (read) => `while(true) {\n${read.body()}}\n`,
    py: (read) => `while True :\n${read.body()}`,
  },
  repeat_n_times: {
    js: (read) => `for (let _count = 0; _count < ${read.input('times', EMPTY_TEXT)}; _count++) {\n${read.body()}}\n`,
    py: (read) => `for _count in range(${read.input('times', 20)}): \n${read.body()}`,
  },
  repeat_forever_until: {
    js: (read) => `while(!${condition(read)}) {\n${read.body()}}\n`,
    py: (read) => `while not ${condition(read)} :\n${read.body()}`,
  },
  tell: tell('call_events_of'),
  sync_tell: tell('call_sync_events_of'),
  wait: statement('wait_for_sec', input('time', 0, 1)),
  break: (read) => read.pick('break;\n', 'break\n'),
  wait_until: statement('wait_until', condition),
  clone: unless_unset(
    'sprite',
    statement('reproduce_to', quoted(actor('sprite')), input('x', 0, 300), input('y', 0, 200)),
  ),
};
