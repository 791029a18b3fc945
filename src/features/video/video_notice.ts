import { app_store } from '#app/store/app_store.ts';
import { show_toast } from '#app/store/toast_state.ts';

export function show_video_notice(name: string, type: 'success' | 'notice' | 'error') {
  app_store.dispatch(show_toast({ content: `video/video_panel/${name}`, type }));
}
