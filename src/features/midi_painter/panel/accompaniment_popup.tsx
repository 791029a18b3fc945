import { BASE_BPM, build_piece, NO_OBB, OBB_STYLES } from '#features/midi/piece.ts';
import { Icon } from '#ui_kit/icons/icon.tsx';
import { useText } from '#ui_kit/use_text.ts';
import { getMessage } from '../messages.ts';
import { usePlayer } from '../use_player.ts';
import { image_url } from './instrument_popup.tsx';

const PREVIEW_SECONDS = 4;

export const style_title = (style: string) => getMessage(`midi/painter/obb/${style === NO_OBB ? 'none' : style}`);

/** A piece without notes, in which only the band is heard. */
const preview_of = (obb: string) => ({
  ...build_piece([], { bpm: BASE_BPM, inst: 'midi', obb }),
  tracks: [{ notes: [] }],
  duration: PREVIEW_SECONDS,
});

type AccompanimentPopupProps = { selectedObb: string; selectObb: (style: string) => void };

export function AccompanimentPopup({ selectedObb, selectObb }: AccompanimentPopupProps) {
  const text = useText();
  const { player, play, stop } = usePlayer();
  return [NO_OBB, ...OBB_STYLES].map((style) => {
    const is_heard = player?.piece.obb === style;
    return (
      <div key={style} className={is_heard ? 'heard' : undefined}>
        <button
          type="button"
          className="choice"
          aria-pressed={style === selectedObb}
          data-report-click={`midi音乐-伴奏-${style_title(style)}`}
          onClick={() => selectObb(style)}
        >
          {style_title(style)}
          {style !== NO_OBB && <img src={image_url(style)} alt="" width={88} height={44} />}
        </button>
        {style !== NO_OBB && (
          <button
            type="button"
            className="listen"
            aria-label={`${text(is_heard ? 'audio/audio_panel/stop' : 'audio/audio_panel/play')}: ${style_title(style)}`}
            onClick={() => (is_heard ? stop() : play(preview_of(style)))}
          >
            <Icon id={is_heard ? '#iconicon-shitingtingzhistop' : '#iconicon_shitingkaishi'} size={16} />
          </button>
        )}
      </div>
    );
  });
}
