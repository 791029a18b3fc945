import { report_click } from '#app/reports/analytics.ts';

let current_guide_id: string | undefined;

/** The guide whose project is open, also after its last step. */
export const get_current_guide_id = () => current_guide_id;

export function set_current_guide_id(id: string | undefined) {
  current_guide_id = id;
}

export const report_guide = (what: string) => report_click(`新人-tpx_${current_guide_id}-${what}`);
