import './player.css';
import { useEffect, useRef, useState } from 'react';
import { useAppSelector } from '#app/store/app_store.ts';
import { ZuiButton } from '#ui_kit/buttons/zui_button.tsx';
import { Icon } from '#ui_kit/ui_kit_index.ts';
import { sign_names, useText } from '#ui_kit/use_text.ts';
import { fly_to_help } from '../fly_to_help.ts';
import { useDragPlace } from './use_drag_place.ts';
import { VIDEO_ID, video_player } from './video_player.ts';
import type { VideoOptions } from './video_player_state.ts';

export function FloatingPlayer() {
  const { options, is_closing = false } = useAppSelector((state) => state.video_player_state);
  return options && <Player key={options.videoSrc} options={options} is_closing={is_closing} />;
}

/** Before the first click on a page, browsers let only a muted video play. */
async function play(video: HTMLVideoElement) {
  try {
    await video.play();
  } catch (error) {
    if ((error as Error).name !== 'NotAllowedError' || video.muted) return;
    video.muted = true;
    await play(video);
  }
}

type Choice = { label: string; report?: string; act(): void };
/** What covers the video: a message id and the choices, the suggested one last. */
type Question = { message: string; choices: [Choice, Choice] };

function Player({ options, is_closing }: { options: VideoOptions; is_closing: boolean }) {
  const text = useText();
  const is_minimised = useAppSelector((state) => state.tutorial_state.show_float_btn);
  const [asked, ask] = useState<'confirm' | 'ended' | 'failed'>();
  const [is_ready, set_ready] = useState(false);
  const { place, handle_events } = useDragPlace();
  const frame = useRef<HTMLElement>(null);
  const video = useRef<HTMLVideoElement>(null);
  const max_watch_time = useRef(0);

  // Played any earlier, it would begin at its start, and then jump to where it was left.
  const is_held = Boolean(!is_ready || is_minimised || is_closing || asked);
  useEffect(() => {
    if (is_held) video.current?.pause();
    else if (video.current) void play(video.current);
  }, [is_held]);
  useEffect(() => (is_closing ? fly_to_help(frame.current, video_player.remove) : undefined), [is_closing]);
  useEffect(() => () => options.reportMaxWatchTimeRepo?.(Math.floor(max_watch_time.current)), [options]);

  function request_close() {
    const { currentTime = 0, duration = 0 } = video.current ?? {};
    const is_early = currentTime < duration * (options.confirmPercent ?? 0);
    if (asked || !is_early) return options.onClose();
    ask('confirm');
    options.onConfirmMaskShow?.();
  }
  const go_on = (label: string, first: () => void, report?: string): Choice => ({
    label,
    report,
    act() {
      first();
      ask(undefined);
    },
  });
  const leave = (label: string, report?: string): Choice => ({ label, report, act: options.onClose });
  const questions: Record<NonNullable<typeof asked>, Question> = {
    confirm: {
      message: 'confirm',
      choices: [leave('quit'), go_on('continue', () => options.onConfirmCancel?.())],
    },
    ended: {
      message: 'ended',
      choices: [
        // A video that has ended plays from its beginning.
        go_on('replay', () => {}, options.reportReplayClick),
        leave('start', options.reportWatchLaterClick),
      ],
    },
    failed: { message: 'failed', choices: [leave('quit'), go_on('retry', () => video.current?.load())] },
  };
  const question = asked && questions[asked];

  return (
    <section ref={frame} className="floating-player" style={place} hidden={is_minimised} inert={is_closing}>
      <header {...handle_events}>
        <h2>{options.title}</h2>
        <button
          type="button"
          className="minimise"
          aria-label={text('tutorial/video/minimise')}
          data-report-click={options.reportMiniClick}
          onClick={video_player.hide}
        />
        <button
          type="button"
          aria-label={text(sign_names.close)}
          data-report-click={options.reportCloseClick}
          onClick={request_close}
        >
          <Icon id="#iconicon_close" size={18} />
        </button>
      </header>
      <div className="floating-player-screen">
        {/* biome-ignore lint/a11y/useMediaCaption: the captions are part of the image */}
        <video
          id={VIDEO_ID}
          ref={video}
          src={options.videoSrc}
          controls={!asked}
          controlsList="nodownload noremoteplayback"
          disablePictureInPicture
          playsInline
          onLoadedMetadata={({ currentTarget }) => {
            options.onPlayerInit?.(currentTarget);
            set_ready(true);
          }}
          onTimeUpdate={({ currentTarget }) => {
            max_watch_time.current = Math.max(max_watch_time.current, currentTarget.currentTime);
          }}
          onEnded={() => ask('ended')}
          onError={() => ask('failed')}
        />
        {question && (
          <div className="floating-player-question">
            <p>{text(`tutorial/video/${question.message}`)}</p>
            {question.choices.map(({ label, report, act }, index) => (
              <ZuiButton key={label} type={index ? 'primary' : 'secondary'} dataReport={report} onClick={act}>
                {text(`tutorial/video/${label}`)}
              </ZuiButton>
            ))}
          </div>
        )}
      </div>
    </section>
  );
}
