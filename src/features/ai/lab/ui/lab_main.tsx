import './lab_main.css';
import { useEffect, useRef, useState } from 'react';
import { get_client_config } from '#app/config/client_config.ts';
import { get_language } from '#app/i18n/i18n_core.ts';
import { open_url } from '#app/utils/navigation.ts';
import { code_book_link } from '#blocks/toolbox/help_book/code_book_link.ts';
import { useDraft } from '#ui_kit/drafts.ts';
import { DialogFrame, Icon, LegacyButton } from '#ui_kit/ui_kit_index.ts';
import { sign_names } from '#ui_kit/use_text.ts';
import { lab_text } from '../../ai_text.ts';
import { type AILabModelRecord, ModelType } from '../../lab_models/model_record.ts';
import { LabSession } from '../lab_session.ts';
import { show_lab_confirm } from '../notices.ts';
import { AILabDataPage } from './data_page.tsx';
import { AILabDataSetChooser } from './data_set_chooser.tsx';
import { AILabImportPage, type ImportSource } from './import_page.tsx';
import { LabContext, useLab } from './lab_context.ts';
import { AILabTrainingPage } from './training_page.tsx';
import { AILabTypeChooser } from './type_chooser.tsx';

type Step = { name: 'data' | 'data_sets' | 'training' } | { name: 'import'; source: ImportSource; back: Step };

/** Message ids of the steps that lead from the data page to each. */
const trails = {
  data: [],
  data_sets: ['ai_lab/select_data_set'],
  import: ['ai_lab/select_data_set', 'ai_lab/edit_data_set'],
  training: ['train'],
};

type LabProps = { on_save(record: AILabModelRecord, has_finished_training: boolean): void; on_cancel(): void };

/** The AI lab, open on a saved model or on a new one. */
export function AILabMain({ record, ...props }: LabProps & { record?: AILabModelRecord }) {
  const [session] = useState(() => new LabSession(record));
  useEffect(() => () => session.dispose(), [session]);
  useDraft('model', () => session.state.has_unsaved_edits);
  // A blurred editor behind it would be drawn again with every key and every cycle.
  return (
    <DialogFrame class_name="ai-lab" close_btn={false} is_editor_clear on_request_close={() => {}}>
      <LabContext value={session}>
        <div className="ai-lab-frame" tabIndex={-1}>
          <Steps {...props} />
        </div>
      </LabContext>
    </DialogFrame>
  );
}

function Steps({ on_save, on_cancel }: LabProps) {
  const { session, model, has_unsaved_edits } = useLab();
  const [step, set_step] = useState<Step>({ name: 'data' });
  const has_added_feature = useRef(false);

  if (model.model_type !== ModelType.DATA) {
    return (
      <>
        <Header trail={['AI 2.0']} on_close={on_cancel} />
        <AILabTypeChooser on_choose={(model_type) => session.describe({ model_type })} />
      </>
    );
  }

  const ask_to_give_up = () =>
    show_lab_confirm({
      title: lab_text('ai_lab/give_up_data'),
      content: lab_text('ai_lab/give_up_data_content'),
      yes: 'ai_lab/confirm_give_up',
      is_dangerous: true,
      on_yes: on_cancel,
    });
  const show_data = () => set_step({ name: 'data' });
  const start_import = (source: ImportSource) => set_step({ name: 'import', source, back: step });
  const first = lab_text('ai_lab/model_type_prefix', { model_type: lab_text('data_recognition') });
  return (
    <>
      <Header
        trail={[first, ...trails[step.name].map((id) => lab_text(id))]}
        on_close={has_unsaved_edits ? ask_to_give_up : on_cancel}
      />
      {step.name === 'data' && (
        <AILabDataPage
          has_added_feature={has_added_feature}
          on_data_sets={() => set_step({ name: 'data_sets' })}
          on_import={start_import}
          on_save={() => on_save(session.get_save_info(), false)}
          on_train={() => set_step({ name: 'training' })}
        />
      )}
      {step.name === 'data_sets' && <AILabDataSetChooser on_back={show_data} on_choose={start_import} />}
      {step.name === 'import' && (
        <AILabImportPage source={step.source} on_back={() => set_step(step.back)} on_done={show_data} />
      )}
      {step.name === 'training' && (
        <AILabTrainingPage on_edit_data={show_data} on_finish={() => on_save(session.get_save_info(), true)} />
      )}
    </>
  );
}

function open_help() {
  const { help_book } = get_client_config();
  open_url(help_book[get_language() as keyof typeof help_book] + code_book_link('ai_lab'));
}

function Header({ trail, on_close }: { trail: string[]; on_close(): void }) {
  return (
    <header className="ai-lab-header">
      <h2>
        {trail.map((name, index) => (
          <span key={name} aria-current={index === trail.length - 1 ? 'step' : undefined}>
            {index > 0 && <Icon id="#iconyoula" size={14} />}
            {name}
          </span>
        ))}
      </h2>
      <LegacyButton
        type="dark4"
        width={32}
        height={32}
        tooltip="header/help_book"
        data_report="AI2-实验室帮助"
        on_click={open_help}
      >
        <Icon id="#iconicon_bangzhu" size={20} />
      </LegacyButton>
      <LegacyButton type="dark4" width={32} height={32} tooltip={sign_names.close} on_click={on_close}>
        <Icon id="#iconicon_close" size={16} />
      </LegacyButton>
    </header>
  );
}
