import type { Category } from '#blocks/toolbox/category.ts';

declare module '#document/project_document.ts' {
  interface ToolboxSwitches {
    video: boolean;
  }
}

export const video_category: Record<string, Category> = {
  video: {
    report: '视频',
    message: 'video',
    colour: 'VIDEO_HUE',
    icon: 'iconicon_shipin',
    flyout: 'VIDEO',
    shown_by: 'video',
    place: 120,
    help_page: 'fg81lg',
    has_large_images: true,
    online_only: true,
    blocks: [['play_video', 'play_video_until_end', 'continue_pause_video', 'show_hide_video']],
  },
};

export const video_help = {
  play_video: '播放视频，同时继续执行后续指令',
  play_video_until_end: '播放视频，等视频播放完再继续执行后续指令',
  continue_pause_video: '继续播放或暂停视频',
  show_hide_video: '在舞台上显示或隐藏视频',
};
