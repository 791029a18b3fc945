import { dialogs } from '#ui_kit/dialogs/dialogs.ts';
import { overlays } from '#ui_kit/overlays.tsx';
import { install_guides } from './guides/guides_feature.ts';
import { video_player } from './player/video_player.ts';
import { end_tutorial } from './tutorial/start_tutorial.ts';

/** The examples dialog, guides, video courses and the tutorial of the first visit. */
export function install_learning() {
  install_guides();
  dialogs.add({
    example: { load: async () => (await import('./examples/example_dialog.tsx')).ExampleDialogComponent },
    basic_tutorial: {
      load: async () => (await import('./courses/course_list_dialog.tsx')).TutorialListDialogComponent,
    },
    basic_tutorial_save_tips: {
      load: async () => (await import('./courses/save_tips_dialog.tsx')).TutorialSaveTipsComponent,
    },
  });
  overlays.add({
    tutorial: {
      place: 'page',
      is_shown: ({ tutorial_state }) => Boolean(tutorial_state.new_player_guide),
      close: end_tutorial,
      load: async () => (await import('./tutorial/tutorial_container.tsx')).TutorialContainer,
    },
    video_player: {
      place: 'page',
      is_shown: ({ video_player_state }) => Boolean(video_player_state.options),
      close: video_player.remove,
      load: async () => (await import('./player/floating_player.tsx')).FloatingPlayer,
    },
    video_float_button: {
      place: 'workspace',
      is_shown: ({ tutorial_state }) => Boolean(tutorial_state.show_float_btn),
      close: video_player.show,
      load: async () => (await import('./player/float_button.tsx')).FloatButton,
    },
  });
}
