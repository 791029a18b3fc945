/** Everything of videos that is loaded on first use. */
import { app_store } from '#app/store/app_store.ts';
import { project_hooks } from '#document/project_hooks.ts';
import { cloud_save_hooks } from '#features/cloud/save/cloud_save_hooks.ts';
import { is_at_work } from '#runtime/control/run_control.ts';
import { run_hooks } from '#runtime/control/run_hooks.ts';
import { function_groups } from '#runtime/functions/function_groups.ts';
import { get_stage_facade } from '#stage/facade/stage_facade.ts';
import { abandon_conversion, refuse_save_while_converting } from './convert/video_converter.ts';
import { PlayableManager } from './stage/playable_manager.ts';
import { video_domain_functions } from './video_functions.ts';

export { VideoConvertWechatDialogComponent } from './convert/convert_dialog.tsx';
export { VideoPanelComponent } from './panel/video_panel.tsx';
export { VideoUploadDialogComponent } from './upload/upload_dialog.tsx';
export { upload_video } from './upload/video_upload.ts';

export function start_video() {
  const playables = new PlayableManager(get_stage_facade());
  // What is uploaded or converted during a run shows after it.
  const follow_store = () => is_at_work() || playables.sync(app_store.get_state().theatre_state.videos);
  app_store.subscribe(follow_store);
  follow_store();
  function_groups.add({ video: () => video_domain_functions(playables) });
  run_hooks.add({ video: { start: () => playables.fix_all(), stop: () => playables.reset_all() } });
  project_hooks.add({ video_conversion: { close: abandon_conversion } });
  cloud_save_hooks.add({ video: { check: refuse_save_while_converting } });
}
