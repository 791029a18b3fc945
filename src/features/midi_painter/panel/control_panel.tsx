import './control_panel.css';
import type { ReactNode } from 'react';
import { getObbBySpeed, is_offered, style_of } from '#features/midi/piece.ts';
import { ZuiButton } from '#ui_kit/buttons/zui_button.tsx';
import { Icon } from '#ui_kit/icons/icon.tsx';
import { useText } from '#ui_kit/use_text.ts';
import { MidiPainterMode } from '../grid/rows.ts';
import { getMessage } from '../messages.ts';
import type { PanelSettings } from '../painted_piece.ts';
import { useOutsidePress } from '../use_outside_press.ts';
import { AccompanimentPopup, style_title } from './accompaniment_popup.tsx';
import { BpmInput, BpmSlider } from './bpm_controls.tsx';
import { InstrumentPopup, image_url, instrument_title } from './instrument_popup.tsx';

export type PanelPopup = 'instrument' | 'obb' | 'bpm' | 'mode';

type MidiControlPanelProps = {
  settings: PanelSettings;
  set_settings: (settings: PanelSettings) => void;
  mode: MidiPainterMode;
  change_mode: (mode: MidiPainterMode) => void;
  popup: PanelPopup | undefined;
  set_popup: (popup: PanelPopup | undefined) => void;
  is_playing: boolean;
  toggle_play: () => void;
  download: () => void;
  add: () => void;
};

const modes = {
  [MidiPainterMode.COMPLEX]: { title: 'midi/painter/mode/complex', report: 'midi音乐-模式选择-谱曲' },
  [MidiPainterMode.SIMPLE]: { title: 'midi/painter/mode/simple', report: 'midi音乐-模式选择-即兴' },
};

/** The bar below the grid: playing, the piece's settings, and the two ways out. */
export function MidiControlPanel(props: MidiControlPanelProps) {
  const { settings, mode, popup, set_popup, is_playing } = props;
  const { inst, obb, bpm } = settings;
  const text = useText();
  useOutsidePress('.midi-field', () => set_popup(undefined));

  /** The backing track is always the recording that suits the tempo. */
  function change(changed: Partial<PanelSettings>) {
    const next = { ...settings, ...changed };
    props.set_settings({ ...next, obb: getObbBySpeed(next.obb, next.bpm) });
  }
  function choose(changed: Partial<PanelSettings>) {
    change(changed);
    set_popup(undefined);
  }

  const label = (name: PanelPopup) => getMessage(`midi/painter/panel/label/${name}`);
  const opener = (name: PanelPopup, content: ReactNode) => (
    <button
      type="button"
      id={`midi-${name}`}
      className="value"
      aria-expanded={popup === name}
      onClick={() => set_popup(popup === name ? undefined : name)}
    >
      {content}
    </button>
  );
  const field = (name: PanelPopup, control: ReactNode, choices: ReactNode) => (
    <div className="midi-field">
      <label htmlFor={`midi-${name}`}>{label(name)}</label>
      <div>
        {control}
        {popup === name && <div className={`midi-popup ${name}`}>{choices}</div>}
      </div>
    </div>
  );
  return (
    <footer className="midi-panel">
      <button
        type="button"
        className="midi-play"
        aria-label={text(is_playing ? 'audio/audio_panel/stop' : 'audio/audio_panel/play')}
        data-report-click="midi-弹窗-播放"
        onClick={props.toggle_play}
      >
        <Icon id={is_playing ? '#iconanniu-tingzhi' : '#iconanniu-bofang'} size={60} />
      </button>
      {field(
        'instrument',
        opener(
          'instrument',
          is_offered(inst) ? <img src={image_url(inst)} alt={instrument_title(inst)} width={30} height={30} /> : inst,
        ),
        <InstrumentPopup inst={inst} selectInst={(chosen) => choose({ inst: chosen })} />,
      )}
      {field(
        'obb',
        opener('obb', style_title(style_of(obb))),
        <AccompanimentPopup selectedObb={style_of(obb)} selectObb={(chosen) => choose({ obb: chosen })} />,
      )}
      {field(
        'bpm',
        <BpmInput bpm={bpm} setBpm={(typed) => change({ bpm: typed })} on_click={() => set_popup('bpm')} />,
        <BpmSlider bpm={bpm} setBpm={(slid) => change({ bpm: slid })} />,
      )}
      {field(
        'mode',
        opener('mode', getMessage(modes[mode].title)),
        Object.values(MidiPainterMode).map((one) => (
          <button
            key={one}
            type="button"
            className="choice"
            aria-pressed={one === mode}
            data-report-click={modes[one].report}
            onClick={() => {
              props.change_mode(one);
              set_popup(undefined);
            }}
          >
            {getMessage(modes[one].title)}
          </button>
        )),
      )}
      <ZuiButton
        type="secondary"
        size="custom"
        width={38}
        height={38}
        margin="0 -8px 0 auto"
        tooltip={getMessage('midi/painter/panel/download')}
        onClick={props.download}
      >
        <Icon id="#icondow" size={20} />
      </ZuiButton>
      <ZuiButton width={104} height={38} onClick={props.add}>
        {getMessage('midi/painter/panel/add')}
      </ZuiButton>
    </footer>
  );
}
