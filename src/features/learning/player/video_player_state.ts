import type { ReactNode } from 'react';
import { create_action, create_reducer } from '#app/store/actions.ts';

export type VideoOptions = {
  title: ReactNode;
  videoSrc: string;
  /** Closing before this part of the video (0 to 1) asks first. */
  confirmPercent?: number;
  /** The video can seek now. */
  onPlayerInit?(video: HTMLVideoElement): void;
  onConfirmMaskShow?(): void;
  onConfirmCancel?(): void;
  /** The user is done with the video: the caller closes the player. */
  onClose(): void;
  /** Names of usage reports. */
  reportCloseClick?: string;
  reportMiniClick?: string;
  reportReplayClick?: string;
  reportWatchLaterClick?: string;
  /** Gets the furthest second that was watched, when the player goes. */
  reportMaxWatchTimeRepo?(seconds: number): void;
};

type VideoPlayerState = {
  options?: VideoOptions;
  /** It is on its way out, to the help button. */
  is_closing?: true;
};

export const set_video_player_state = create_action<VideoPlayerState>('video_player/set_state');

export const video_player_state = create_reducer<VideoPlayerState>({}, (on) =>
  on(set_video_player_state, (_, state) => state),
);
