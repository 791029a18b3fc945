/** How large blocks are drawn: when the workspace opens, at least and at most. */
export const base_scale = 0.9;
export const min_scale = base_scale / 2;
export const max_scale = base_scale * 2;
