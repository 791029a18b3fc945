import { app_store, type RootState } from '#app/store/app_store.ts';
import { connect_editor_parts } from '#document/editor_parts.ts';
import { overlays } from '#ui_kit/overlays.tsx';
import { set_tutorial_state } from '../tutorial_state.ts';
import { get_current_guide_id } from './current_guide.ts';

/** An overlay that shows while a field of the slice is set. */
const shown_by = (field: 'guide_v2' | 'show_save_tip' | 'show_save_success_tip') => ({
  place: 'page' as const,
  is_shown: ({ tutorial_state }: RootState) => Boolean(tutorial_state[field]),
  close: () => app_store.dispatch(set_tutorial_state({ [field]: undefined })),
});

const save_tips = () => import('./guide_save_tips.tsx');

export function install_guides() {
  connect_editor_parts({ get_current_guide_id });
  overlays.add({
    guide: {
      ...shown_by('guide_v2'),
      covers_blocks: true,
      load: async () => (await import('./guide_v2_overlay.tsx')).GuideV2Overlay,
    },
    guide_save_tip: {
      ...shown_by('show_save_tip'),
      // It points at a button that full screen hides.
      is_shown: ({ theatre_state, tutorial_state }) =>
        tutorial_state.show_save_tip === true && !theatre_state.full_screen,
      load: async () => (await save_tips()).GuideSaveTip,
    },
    guide_save_success_tip: {
      ...shown_by('show_save_success_tip'),
      load: async () => (await save_tips()).GuideSaveSuccessTip,
    },
  });
}
