import './player.css';
import { useAppSelector } from '#app/store/app_store.ts';
import { Icon, LegacyButton } from '#ui_kit/ui_kit_index.ts';
import { video_player } from './video_player.ts';

/** Stands for the minimised player. */
export function FloatButton() {
  const is_tutorial = useAppSelector((state) => state.tutorial_state.new_player_guide);
  return (
    <div className="video-float-button">
      <LegacyButton
        type="transparent"
        width={44}
        height={44}
        padding="0"
        tooltip="tutorial/video/open"
        data_report={is_tutorial && '新手引导-视频播放'}
        on_click={video_player.show}
      >
        <Icon id="#iconicon_min1" size={42} />
      </LegacyButton>
    </div>
  );
}
