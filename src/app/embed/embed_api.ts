import { get_url_params, is_in_iframe } from '#app/url/url_params.ts';

type Outcome = { status: 'success' | 'error'; error_msg?: string; work_id?: string; tpx_url?: string };
type Request = 'load' | 'save';

const answers = { load: 'tavlon_load_tpx_end', save: 'tavlon_save_end' };

/** What the embedding page sent along with the running load. It gets it back with the answer. */
let load_info: unknown;

export function keep_load_info(info: unknown) {
  load_info = info;
}

/** Outside a frame nobody is told. */
function tell_embedding_page(type: string, content: object) {
  if (is_in_iframe()) window.parent.postMessage({ type, content: { ...content, extra: get_url_params() } }, '*');
}

export function answer_embedding_page(request: Request, outcome: Outcome, info: unknown) {
  tell_embedding_page(answers[request], { ...outcome, info });
}

export const embed_api = {
  /** The embedded editor starts in Chinese and waits for what the page around it sends. */
  async is_ready(set_language: (code: string) => Promise<void>) {
    await set_language('zh');
    tell_embedding_page('tavlon_is_ready', {});
  },
  load_end(outcome: Outcome) {
    answer_embedding_page('load', outcome, load_info);
    load_info = undefined;
  },
};
