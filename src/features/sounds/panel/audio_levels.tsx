import { useEffect, useRef } from 'react';
import { report_click } from '#app/reports/analytics.ts';
import { project_doc_ops } from '#document/edit/project_doc_ops.ts';
import { useText } from '#ui_kit/use_text.ts';
import type { AudioEntry } from '../audio_state.ts';
import { level_ranges } from '../sound_levels.ts';
import { LevelSlider } from './level_slider.tsx';
import { start_preview, stop_preview } from './preview.ts';

const sliders = [
  { key: 'volume', icon: '#iconicon-volume', label: 'sidebar/audio_volume', report: '声音-调整音量' },
  { key: 'playback_rate', icon: '#iconicon-speed', label: 'sidebar/play_back_rate', report: '声音-调整音速' },
] as const;

const percent = (level: number) => Math.round(level * 100);

/** The sliders of a sound. Pressing one plays the sound, until they are closed. */
export function AudioLevels({ sound }: { sound: AudioEntry }) {
  const text = useText();
  const is_own_preview = useRef(false);
  useEffect(() => {
    if (!sound.is_playing) is_own_preview.current = false;
  }, [sound.is_playing]);
  useEffect(() => () => void (is_own_preview.current && stop_preview()), []);

  const listen = (report: string) => {
    if (sound.is_playing) return;
    report_click(report);
    start_preview(sound.id);
    is_own_preview.current = true;
  };
  return (
    <div className="audio-levels">
      {sliders.map(({ key, icon, label, report }) => {
        const [min, max] = level_ranges[key];
        return (
          <LevelSlider
            key={key}
            icon={icon}
            label={text(label)}
            min={percent(min)}
            max={percent(max)}
            value={percent(sound[key])}
            on_press={() => listen(report)}
            on_change={(value) => project_doc_ops.audio.set_audio(sound.id, key, value / 100)}
          />
        );
      })}
    </div>
  );
}
