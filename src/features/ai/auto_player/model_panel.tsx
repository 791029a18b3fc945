/*
 * Draws the stage window that reports how training goes and lets the user end it. GameAIDiagram
 * takes one progress record from the store and draws nothing while there is none; the record's
 * algorithm then decides whether the generation scores or the recorded action counts appear. Both
 * views build their rows from Line. Closing the window only dispatches to the store, while the
 * button calls auto_controller directly and can be pressed only during a run.
 */
import './model_panel.css';
import { useDispatch } from 'react-redux';
import { get_language } from '#app/i18n/i18n_core.ts';
import { useAppSelector } from '#app/store/app_store.ts';
import { RunType } from '#runtime/control/run_state.ts';
import { ZuiButton } from '#ui_kit/buttons/zui_button.tsx';
import { useText } from '#ui_kit/use_text.ts';
import { action_close_model_panel, action_set_quick_mode } from '../ai_state.ts';
import { ModeSwitch } from '../widgets/mode_switch.tsx';
import { StageWindow } from '../widgets/stage_window.tsx';
import type { Progress } from './auto_controller.ts';
import { auto_controller } from './auto_player_functions.ts';

/**
 * English ordinals follow the last digits, except for 11 to 13: 21 selects "one" and 22 "two", but
 * 12 selects "other". That category has no entry in suffixes, which is why the caller falls back
 * to "th".
 */
const ordinals = new Intl.PluralRules('en', { type: 'ordinal' });
const suffixes: Partial<Record<Intl.LDMLPluralRule, string>> = { one: 'st', two: 'nd', few: 'rd' };

/**
 * The label carries its own colon, spaced as the language wants it: 22 becomes "22nd: " in English
 * and "22e : " in French, where only 1 takes "re". Every other language gets the Chinese form.
 */
function generation_text(number: number) {
  const language = get_language();
  if (language === 'en') return `${number}${suffixes[ordinals.select(number)] ?? 'th'}: `;
  return language === 'fr' ? `${number}${number === 1 ? 're' : 'e'} : ` : `第${number}代: `;
}

/**
 * Going back through Number drops the zeros that toFixed pads with, so 0.5 shows as 0.5 rather
 * than 0.5000, while 1.23456 is rounded to 1.2346.
 */
const score_text = (score: number) => String(Number(score.toFixed(4)));

const Line = ({ label, value, is_running }: { label: string; value: string | number; is_running?: boolean }) => (
  <p className={is_running ? 'running' : undefined}>
    {label}
    <b>{value}</b>
  </p>
);

function EvolutionDetails({ progress, is_running }: { progress: Progress; is_running: boolean }) {
  const is_quick_mode = useAppSelector((state) => state.ai_state.is_quick_mode);
  const dispatch = useDispatch();
  const text = useText();
  const [best_generation, best_score] = progress.best;
  // NeuroEvolution starts its best score at -Infinity, which is not finite. Until a real score
  // replaces it, the last row shows "--" under generation 1 instead of printing "-Infinity".
  const has_best = Number.isFinite(best_score);
  return (
    <>
      <ModeSwitch
        label={text('auto_player_quick_mode')}
        is_on={is_quick_mode}
        on_change={(is_on) => dispatch(action_set_quick_mode(is_on))}
      />
      <h4>{text('auto_player_score_record')}</h4>
      {progress.scores.map(({ generation, score, was_cut_short }) => (
        <Line
          key={generation}
          label={generation_text(generation)}
          value={score_text(score) + (was_cut_short ? '+' : '')}
        />
      ))}
      {is_running && (
        <Line label={generation_text(progress.generation)} value={text('auto_player_running')} is_running />
      )}
      <h4>{text('auto_player_highest_score')}</h4>
      <Line label={generation_text(has_best ? best_generation : 1)} value={has_best ? score_text(best_score) : '--'} />
    </>
  );
}

/**
 * Rows are numbered from 1 although the counts are indexed from 0, and that number keeps each
 * label unique, so the label can serve as the React key. A total of 0 iterations is falsy and
 * therefore shows the no-data text, not a zero.
 */
function ImitationDetails({ progress: { action_counts, total_iter_num } }: { progress: Progress }) {
  const text = useText();
  const no_data = text('auto_player_no_corresponding_data');
  const lines = action_counts.map((value, index) => ({ label: `${text('action')} ${index + 1}: `, value }));
  return (
    <>
      <h4>{text('auto_player_action_data_record')}</h4>
      {lines.length > 0 ? lines.map((line) => <Line key={line.label} {...line} />) : <p>{no_data}</p>}
      <h4>{text('auto_player_iteration_num')}</h4>
      <Line label="" value={total_iter_num || no_data} />
    </>
  );
}

/** Shows on the stage how the auto player is getting on. */
export function GameAIDiagram() {
  const progress = useAppSelector((state) => state.ai_state.model_panel);
  // Every run state other than stop counts as running.
  const is_running = useAppSelector((state) => state.run_state.run_state !== RunType.stop);
  const dispatch = useDispatch();
  const text = useText();
  // This return has to stay below the hooks, since React needs the same hooks to be called in each
  // render, with or without progress.
  if (!progress) return null;
  return (
    <StageWindow
      title={progress.model_name}
      class_name="model-panel"
      share={0.6}
      on_close={() => dispatch(action_close_model_panel())}
    >
      <div>
        <p>{text(progress.algorithm)}</p>
        {progress.algorithm === 'evolution' ? (
          <EvolutionDetails progress={progress} is_running={is_running} />
        ) : (
          <ImitationDetails progress={progress} />
        )}
        <ZuiButton
          size="sm"
          width="100%"
          padding="0 4px"
          disable={!is_running}
          onClick={() => auto_controller.kill_all_actors_and_stop()}
        >
          {text('auto_player_save_button_content')}
        </ZuiButton>
      </div>
    </StageWindow>
  );
}
