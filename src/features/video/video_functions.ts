import { is_mobile } from '#app/device/device_detect.ts';
import { is_online } from '#app/http/check_online.ts';
import type { FunctionTable } from '#runtime/functions/function_parts.ts';
import { show_function_notice } from '#runtime/functions/messages.ts';
import { text_of } from '#vorn';
import type { PlayableManager } from './stage/playable_manager.ts';

export function video_domain_functions(playables: PlayableManager): FunctionTable {
  function find(video_id: unknown) {
    if (!is_online()) return void show_function_notice('block_no_network', 'error');
    const playable = playables.get_playable(text_of(video_id));
    if (playable?.has_failed && is_mobile()) show_function_notice('mobile_video_failure', 'error');
    return playable;
  }

  return {
    play_video: ({ video }) => find(video)?.play(),
    play_video_until_end({ video }, interpreter_id, entity_id, { runtime_manager }) {
      const playable = find(video);
      if (!playable) return;
      const lock = runtime_manager.get_thread_lock(entity_id, interpreter_id);
      playable.play(() => lock.stop());
    },
    show_hide_video: ({ video, display }) => find(video)?.set_visible(display === 'show'),
    continue_pause_video: ({ video, option }) => (option === 'continue' ? find(video)?.resume() : find(video)?.pause()),
  };
}
