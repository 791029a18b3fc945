/** Calls functions of the Fenn editor, a program that runs beside this one. */
import axios from 'axios';
import { domain_error } from '#runtime/functions/domain_error.ts';
import type { FunctionParts, FunctionTable } from '#runtime/functions/function_parts.ts';
import { function_message } from '#runtime/functions/messages.ts';
import { on_run_end } from '#runtime/functions/run_end.ts';

type FennAnswer = { errno?: number; result?: unknown } | null;

const FENN_URL = 'https://127.0.0.1:8964';
/** In ms: a call that takes longer shows the banner. */
const BANNER_DELAY = 3000;

/** By `errno`. */
const error_ids = new Map([
  [1, 'fenn_func_no_def'],
  [2, 'fenn_param_not_match'],
  [3, 'fenn_import_error'],
  [4, 'fenn_runtime_err'],
  [16, 'fenn_cannot_list'],
  [65, 'fenn_invalid_request'],
]);

/** What stands in the inputs VAR0, VAR1 and so on. They come in the order in which the user has filled them. */
const parameters_of = (args: Record<string, unknown>) =>
  Object.keys(args)
    .filter((name) => /^VAR\d+$/.test(name))
    .sort((a, b) => Number(a.slice(3)) - Number(b.slice(3)))
    .map((name) => args[name]);

async function exec_function(args: Record<string, unknown>, signal: AbortSignal) {
  const body = { action: 'execFunc', param: args.NAME, pyParams: parameters_of(args) };
  const headers = { 'content-type': 'application/x-www-form-urlencoded' };
  const { data } = await axios
    .post<FennAnswer>(FENN_URL, body, { headers, signal })
    .catch(() => Promise.reject(domain_error('fenn_not_running')));
  const error_id = error_ids.get(data?.errno ?? 0);
  if (error_id) throw domain_error(error_id);
  return data?.errno === 0 ? data.result : JSON.stringify(data);
}

export function fenn_domain_functions({ vorn, stage }: FunctionParts): FunctionTable {
  const banner = stage.components.get_fenn_loader();
  const slow_calls = new Set<symbol>();
  let run = new AbortController();
  on_run_end(vorn.get_event_bus(), () => {
    run.abort();
    run = new AbortController();
  });

  async function call(args: Record<string, unknown>) {
    const id = Symbol('call');
    const timer = setTimeout(() => {
      slow_calls.add(id);
      banner.show(function_message('fenn_running'));
    }, BANNER_DELAY);
    try {
      return await exec_function(args, run.signal);
    } finally {
      clearTimeout(timer);
      if (slow_calls.delete(id) && slow_calls.size === 0) banner.hide();
    }
  }

  return {
    fenn_block_get: async (args) => (await call(args)) ?? Number.NaN,
    fenn_block_set: async (args) => void (await call(args)),
  };
}
