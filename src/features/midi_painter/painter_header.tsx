import './painter_header.css';
import { type CSSProperties, useEffect, useState } from 'react';
import { page_storage } from '#app/utils/page_storage.ts';
import { is_offered, NO_OBB } from '#features/midi/piece.ts';
import { midi_url } from '#features/midi/playback/resources.ts';
import { class_names } from '#ui_kit/class_names.ts';
import { Icon } from '#ui_kit/icons/icon.tsx';
import { sign_names, useText } from '#ui_kit/use_text.ts';
import { DocsGuide } from './help/docs_guide.tsx';
import { MidiDocsDialog } from './help/midi_docs.tsx';
import { getMessage } from './messages.ts';
import type { PanelSettings } from './painted_piece.ts';
import { useOutsidePress } from './use_outside_press.ts';

const VISITED = 'has_visited_midi_guide';
/** The sheet lets the tip wait for half a second; then it shows for three. */
const TIP_MS = 3500;
const DANCE_FRAMES = 10;

type PainterHeaderProps = {
  settings: PanelSettings;
  /** The step being heard: the band dances to it. */
  step: number | undefined;
  on_help: () => void;
  add_example: (name: string, on_loaded: () => void) => void;
  onClose: () => void;
};

const has_visited = () => page_storage.get(VISITED) === 'true';
const strip = (name: string) => ({ backgroundImage: `url("${midi_url(`docs/images/${name}.svg`)}")` });

/** The band's stage. Its mascot leads to the help and the examples. */
export function PainterHeader({ settings, step = -1, on_help, add_example, onClose }: PainterHeaderProps) {
  const text = useText();
  const [shown, show] = useState<'guide' | 'tip' | 'choices' | 'help' | 'template'>();
  /** The instrument in the mascot's hands: she leaves the stage to fetch another. */
  const [held, hold] = useState(settings.inst);
  // Only once the painter is in the page: the later dialog lies on top.
  useEffect(() => show(has_visited() ? undefined : 'guide'), []);
  useOutsidePress('.midi-band', () => shown === 'choices' && show(undefined));
  useEffect(() => {
    if (shown !== 'tip') return;
    page_storage.set(VISITED, 'true');
    const timer = setTimeout(() => show(undefined), TIP_MS);
    return () => clearTimeout(timer);
  }, [shown]);
  // A dialog also says that it closes when the next one replaces it.
  const leave_help = () => show((now) => (now !== shown ? now : has_visited() ? undefined : 'tip'));

  const choice = (topic: 'help' | 'template', report: string) => (
    <button
      type="button"
      data-report-click={report}
      onClick={() => {
        on_help();
        show(topic);
      }}
    >
      {getMessage(`midi/painter/guide/${topic}`)}
    </button>
  );
  return (
    <header className="midi-header">
      <div className="midi-band" style={{ '--frame': (step + 1) % DANCE_FRAMES } as CSSProperties}>
        <div className="dancer speaker" style={strip('speaker')} />
        <div className="lead">
          <div className="trapdoor">
            {shown !== 'guide' && (
              <button
                type="button"
                className={class_names('dancer', held !== settings.inst && 'away')}
                style={strip(`role_${is_offered(held) ? held : 'game'}`)}
                aria-label={getMessage('midi/docs/dialog_title')}
                aria-expanded={shown === 'choices'}
                onClick={() => show(shown === 'choices' ? undefined : 'choices')}
                onAnimationEnd={() => hold(settings.inst)}
              />
            )}
          </div>
          <div className={class_names('bubbles tip', shown === 'tip' && 'shown')}>
            <p>{getMessage('midi/painter/guide/tooltip')}</p>
          </div>
          <div className={class_names('bubbles', shown === 'choices' && 'shown')}>
            {choice('help', 'midi音乐-查看帮助')}
            {choice('template', 'midi音乐-打开模板')}
          </div>
        </div>
        <div className={class_names('trapdoor accompanist', settings.obb === NO_OBB && 'away')}>
          <div className="dancer" style={strip('obb_role')} />
        </div>
        <div className="dancer speaker" style={strip('speaker')} />
      </div>
      <button type="button" className="midi-close" aria-label={text(sign_names.close)} onClick={onClose}>
        <Icon id="#iconclose" size={16} />
      </button>
      {shown === 'guide' && <DocsGuide on_start={() => show('help')} on_close={leave_help} />}
      {(shown === 'help' || shown === 'template') && (
        <MidiDocsDialog
          from_examples={shown === 'template'}
          add_example={(name) => add_example(name, leave_help)}
          on_close={leave_help}
        />
      )}
    </header>
  );
}
