import { useId } from 'react';
import { get_intl } from '#app/i18n/intl.ts';
import { report_click } from '#app/reports/analytics.ts';
import { ZuiButton } from '#ui_kit/buttons/zui_button.tsx';
import { class_names } from '#ui_kit/class_names.ts';
import { Icon } from '#ui_kit/ui_kit_index.ts';
import { lab_text } from '../../ai_text.ts';
import { ModeSwitch } from '../../widgets/mode_switch.tsx';
import { open_menu_below } from './controls.tsx';
import { useLab } from './lab_context.ts';

const EPOCH_OPTIONS = [50, 100, 200, 500, 1000, 2000];
const LEARNING_RATE_OPTIONS = [0.00001, 0.0001, 0.001, 0.003, 0.01, 0.03, 0.1, 0.3, 1, 3, 10];

type DropdownProps = {
  label: string;
  value: number | string;
  options: number[];
  disabled: boolean;
  on_choose(value: number): void;
};

function Dropdown({ label, value, options, disabled, on_choose }: DropdownProps) {
  const entries = options.map((option) => ({
    text: String(option),
    checked: option === value,
    on_click: () => option !== value && on_choose(option),
  }));
  return (
    <label className="ai-lab-dropdown">
      {lab_text(label)}
      <button
        type="button"
        className="ai-lab-field"
        aria-haspopup="menu"
        disabled={disabled}
        onClick={(event) => open_menu_below(event, entries)}
      >
        {value}
        <Icon id="#iconicon-dropdown" size={14} />
      </button>
    </label>
  );
}

const time_text = (date: string) => new Date(date).toLocaleString(get_intl().locale, { hour12: false });

function MainButton() {
  const button_id = useId();
  const { session, training } = useLab();
  const { is_custom_mode, training_status, training_started_at } = training;
  const is_training = training_status === 'training';
  const can_continue = is_custom_mode && training_status === 'stopped';
  const label = lab_text(is_training ? 'traininging' : can_continue ? 'continue_to_train' : 'start_to_train');
  const note =
    is_training && !is_custom_mode
      ? lab_text('training_subtitle')
      : training_started_at && time_text(training_started_at);

  function press() {
    if (!is_custom_mode) report_click(is_training ? 'AI2-停止训练' : 'AI2-开始训练');
    if (is_training) session.stop_training();
    else session.start_training();
  }
  return (
    <div className="ai-lab-start">
      <button
        id={button_id}
        type="button"
        className={class_names(is_training && 'busy')}
        aria-label={label}
        disabled={is_training && is_custom_mode}
        onClick={press}
      >
        <Icon
          id={is_training ? '#iconiconloading' : '#iconicon-play'}
          size={is_training ? 26 : 18}
          auto_rotate={is_training}
        />
        {is_training && <Icon id="#iconicon_stop1" size={20} class_name="stop" />}
      </button>
      <label htmlFor={button_id}>
        <b>{label}</b>
        <small>{note}</small>
      </label>
      {can_continue && (
        <ZuiButton
          type="secondary"
          size="custom"
          width={36}
          height={36}
          tooltip={lab_text('restart_trainging_hint')}
          onClick={() => session.reset_training()}
        >
          <Icon id="#iconicn-shuaxin" size={18} />
        </ZuiButton>
      )}
    </div>
  );
}

export function TrainingControls({ on_edit_data }: { on_edit_data(): void }) {
  const { session, training } = useLab();
  const { is_custom_mode, training_status, num_training_iterations, learning_rate } = training;
  return (
    <div className="ai-lab-bar">
      <MainButton />
      <fieldset className="ai-lab-settings" disabled={training_status === 'training'}>
        <ModeSwitch
          label={lab_text('custom_mode')}
          hint={lab_text('custom_mode_hint')}
          is_on={is_custom_mode}
          on_change={(is_on) => {
            session.set_training({ is_custom_mode: is_on });
            report_click(is_on ? 'AI2-开启手动调参' : 'AI2-关闭手动调参');
          }}
        />
        <Dropdown
          label="epoch"
          value={is_custom_mode ? num_training_iterations : lab_text('arbitrary')}
          options={EPOCH_OPTIONS}
          disabled={!is_custom_mode}
          on_choose={(count) => session.set_training({ num_training_iterations: count })}
        />
        <Dropdown
          label="learning_rate"
          value={learning_rate}
          options={LEARNING_RATE_OPTIONS}
          disabled={!is_custom_mode}
          on_choose={(rate) => {
            session.reset_training();
            session.set_training({ learning_rate: rate });
          }}
        />
      </fieldset>
      <ZuiButton type="secondary" dataReport="AI2-编辑数据" onClick={on_edit_data}>
        <Icon id="#iconicon_bianji" size={16} />
        {lab_text('edit_data')}
      </ZuiButton>
    </div>
  );
}
