import { get_client_config } from '#app/config/client_config.ts';
import { get_language } from '#app/i18n/i18n_core.ts';
import { report_tutorial_video_time } from '#app/reports/analytics.ts';
import { app_store } from '#app/store/app_store.ts';
import { action_fetch_tpx_by_url } from '#files/load/project_fetch_actions.ts';
import { video_player } from '../player/video_player.ts';

const ENGLISH = { project: 'en', video: 'en' };
const VERSIONS: Record<string, typeof ENGLISH | undefined> = {
  zh: { project: 'zh', video: 'zh' },
  tw: { project: 'tw', video: 'zh' },
};

/** Plays the tutorial's video and opens its project. */
export function open_tutorial_lesson(title: string, on_end: () => void) {
  const { project, video } = VERSIONS[get_language()] ?? ENGLISH;
  const path = `${get_client_config().tv_path}tavlon/tutorial/tutorial_lesson`;
  video_player.load({
    title,
    videoSrc: `${path}_${video}.mp4`,
    onClose() {
      video_player.close();
      on_end();
    },
    reportCloseClick: '新手引导-视频播放-关闭',
    reportMiniClick: '新手引导-视频播放-最小化',
    reportReplayClick: '新手引导-视频播放-再看一遍',
    reportWatchLaterClick: '新手引导-视频播放-稍后再看',
    reportMaxWatchTimeRepo: report_tutorial_video_time,
  });
  app_store.dispatch(action_fetch_tpx_by_url({ url: `${path}_${project}.tpx4` }));
}
