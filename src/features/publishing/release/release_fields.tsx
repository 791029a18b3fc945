import { useEffect, useState } from 'react';
import { get_language } from '#app/i18n/i18n_core.ts';
import { app_store, useAppSelector } from '#app/store/app_store.ts';
import { show_toast } from '#app/store/toast_state.ts';
import { unique_screen_name } from '#document/entities/entity_names.ts';
import { check_name } from '#document/naming/name_rules.ts';
import { ZuiHoverTips } from '#ui_kit/tips/zui_hover_tips.tsx';
import { Icon } from '#ui_kit/ui_kit_index.ts';
import { useText } from '#ui_kit/use_text.ts';
import { fetch_work_labels, type WorkLabel } from '../publishing_api.ts';
import { choose, MAX_NAME_LENGTH, published_name } from './release_choices.ts';

const MAX_LABELS = 3;
const MAX_TEXT_LENGTH = 200;

export function LabelsField() {
  const text = useText();
  const chosen = useAppSelector((state) => state.project_state.work_labels);
  const [labels, set_labels] = useState<WorkLabel[]>([]);
  useEffect(() => void fetch_work_labels().then(set_labels, console.warn), []);
  const toggle = (id: string) =>
    choose({ work_labels: chosen.includes(id) ? chosen.filter((one) => one !== id) : [...chosen, id] });
  return (
    <section>
      <h3>{text('release_dialog/project_label')}</h3>
      <div className="release-labels">
        {labels.map(({ id, name }) => (
          <button
            key={id}
            type="button"
            aria-pressed={chosen.includes(String(id))}
            disabled={chosen.length >= MAX_LABELS && !chosen.includes(String(id))}
            data-report-click="发布-作品标签"
            onClick={() => toggle(String(id))}
          >
            {name[get_language()]}
          </button>
        ))}
      </div>
    </section>
  );
}

/** `typed` is there only while the name is being changed. */
export function NameField({ typed, on_type }: { typed?: string; on_type(typed?: string): void }) {
  const text = useText();
  const name = useAppSelector((state) => published_name(state.project_state));
  function accept() {
    on_type(undefined);
    if (typed === undefined || typed === name) return;
    const { name: cleaned, notice_content: content, type } = check_name(typed, name);
    if (content) app_store.dispatch(show_toast({ content, type }));
    choose({ release_work_name: unique_screen_name(cleaned, name) });
  }
  return (
    <label>
      <h3 className="required">{text('release_dialog/work_name')}</h3>
      <input
        required
        maxLength={MAX_NAME_LENGTH}
        value={typed ?? name}
        onChange={({ currentTarget }) => on_type(currentTarget.value)}
        onBlur={accept}
      />
    </label>
  );
}

const TEXTS = {
  work_introduction: { title: 'description_title', placeholder: 'introduction_placeholder' },
  operation_description: { title: 'control_title', placeholder: 'operation_placeholder' },
};

export function TextField({ field }: { field: keyof typeof TEXTS }) {
  const text = useText();
  const value = useAppSelector((state) => state.project_state[field]);
  return (
    <label className="release-text">
      <h3>{text(`release_dialog/${TEXTS[field].title}`)}</h3>
      <textarea
        maxLength={MAX_TEXT_LENGTH}
        placeholder={text(`release_dialog/${TEXTS[field].placeholder}`)}
        value={value}
        onChange={({ currentTarget }) => choose({ [field]: currentTarget.value })}
      />
      <small aria-hidden>
        {value.length}/{MAX_TEXT_LENGTH}
      </small>
    </label>
  );
}

export function ForkField() {
  const text = useText();
  const is_enabled = useAppSelector((state) => state.project_state.fork_enable !== 0);
  const option = (enables: boolean, label: string) => (
    <label>
      <input
        type="radio"
        name="fork_enable"
        checked={enables === is_enabled}
        onChange={() => choose({ fork_enable: Number(enables) })}
      />
      {text(label)}
    </label>
  );
  return (
    <section className="release-fork">
      <h3>
        {text('release_dialog/allow_forkable')}
        <ZuiHoverTips tips={text('release_dialog/allow_forkable_tip')}>
          <Icon id="#icon_chaxun" size={16} />
        </ZuiHoverTips>
      </h3>
      {option(true, 'release_dialog/fork_enable')}
      {option(false, 'release_dialog/fork_disable')}
    </section>
  );
}
