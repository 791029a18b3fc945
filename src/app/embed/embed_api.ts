import { app_store } from '#app/store/app_store.ts';
import { get_url_params, is_in_iframe } from '#app/url/url_params.ts';
import { get_project_info } from '#document/project_info.ts';
import { get_blank_project_tpx } from '#document/templates/blank_project.ts';
import { action_load_tpx_json } from '#files/load/project_load_actions.ts';

type Outcome = { status: 'success' | 'error'; error_msg?: string };
type SaveOutcome = Outcome & { work_id?: string; tpx_url?: string };
type Request = 'load' | 'save';

const answers = { load: 'tavlon_load_tpx_end', save: 'tavlon_save_end' };

/** What the embedding page sent along with the running load and the running save. It gets it back with the answer. */
const pending: Partial<Record<Request, unknown>> = {};

export function keep_info(request: Request, info: unknown) {
  pending[request] = info;
}

/** Outside a frame nobody is told. */
function tell_embedding_page(type: string, content: object) {
  if (is_in_iframe()) window.parent.postMessage({ type, content: { ...content, extra: get_url_params() } }, '*');
}

export function answer_embedding_page(request: Request, outcome: Outcome, info: unknown) {
  tell_embedding_page(answers[request], { ...outcome, info });
}

function end(request: Request, outcome: Outcome) {
  answer_embedding_page(request, outcome, pending[request]);
  delete pending[request];
}

export const embed_api = {
  /** The embedded editor starts in Chinese and waits for what the page around it sends. */
  async is_ready(set_language: (code: string) => Promise<void>) {
    await set_language('zh');
    tell_embedding_page('tavlon_is_ready', {});
  },
  /** After a failure the user gets an empty project, unless another copy of the work is still to be tried. */
  load_end(outcome: Outcome) {
    if (!is_in_iframe()) return;
    end('load', outcome);
    if (outcome.status === 'error' && !outcome.error_msg && get_project_info().url_index < 1)
      app_store.dispatch(action_load_tpx_json({ tpx_json: get_blank_project_tpx() }));
  },
  save_end: (outcome: SaveOutcome) => end('save', outcome),
};
