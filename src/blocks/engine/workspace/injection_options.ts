import { get_client_config } from '#app/config/client_config.ts';
import { fill_docked_flyout } from '#blocks/toolbox/toolbox_builder.ts';
import { is_removal_refused } from '#document/entities/workspace_lock.ts';
import { is_referring_type } from '#document/references/entity_reference_fields.ts';
import type { InjectionOptions } from '#plyk';
import { ask_before_removal } from '#ui_kit/dialogs/ask_before_removal.ts';
import { watch_for_help } from '../flyout_help.ts';
import { block_menu, prepare_menu, workspace_menu } from './context_menus.ts';
import { base_scale, max_scale, min_scale } from './scales.ts';
import { get_shown_entity } from './workspace_ot_adapter.ts';
import { is_block_notch_on } from './workspace_preferences.ts';

/** The flyout is drawn at the same scale always; its measures are px on the screen. */
const FLYOUT_SCALE = 0.9;
const on_screen = (px: number) => px / FLYOUT_SCALE;

/** How the editor wants its block workspace. The toolbox comes with the first scripts shown. */
export const make_injection_options = (id: string | undefined): InjectionOptions => ({
  ...(id !== undefined && { id }),
  media: get_client_config().blockly.media_path,
  toolbox: '<xml id="toolbox"/>',
  zoom: {
    controls: false,
    wheel: false,
    startScale: base_scale,
    maxScale: max_scale,
    minScale: min_scale,
    scaleSpeed: 1.2,
  },
  notch: is_block_notch_on(),
  tooltip: false,
  flyout: {
    fixed_width: 320,
    corner_radius: 12,
    blocks: { default_gap: on_screen(12), head_block_offset: [on_screen(14), on_screen(4)] },
    padding: { left: on_screen(16) },
    is_lasting: (block) => !block.get_descendants().some(({ type }) => is_referring_type(type)),
    watch_block: watch_for_help,
    on_dock: fill_docked_flyout,
  },
  show_scrollbars: { flyout: false },
  delete_area_margin: [0, 16, 0, 16],
  workspace: { content_margin: '90%' },
  field_max_length: 100,
  grid: { spacing: 30, step: 4 },
  context_menu: { workspace: workspace_menu, block: block_menu, may_open: prepare_menu },
  confirm: (question, then) =>
    ask_before_removal({
      intl_title: question,
      remove: { text: 'delete_block_dialog/delete' },
      keep: { text: 'delete_block_dialog/cancel' },
      on_remove: () => {
        // They may have begun during the question.
        if (!is_removal_refused([get_shown_entity()], 'workspace/lock_search_warning')) then();
      },
    }),
});
