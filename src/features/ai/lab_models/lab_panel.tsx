import { useAppSelector } from '#app/store/app_store.ts';
import { CodeBookButton } from '#blocks/toolbox/help_book/code_book_button.tsx';
import { ThinkingNote } from '#ui_kit/mascot/thinking_note.tsx';
import { LegacyButton } from '#ui_kit/ui_kit_index.ts';
import { useText } from '#ui_kit/use_text.ts';
import { PanelHeader } from '../widgets/panel_header.tsx';
import { open_new_model } from './model_commands.ts';
import { MAX_MODELS } from './model_registry.ts';

export function AiLabPanelComponent() {
  const count = useAppSelector((state) => state.ai_lab_state.model_count);
  const text = useText();
  return (
    <>
      <PanelHeader
        tooltip="ai_lab/new_model"
        data_report="AI2-新建模型"
        is_full={count >= MAX_MODELS}
        on_add={open_new_model}
      >
        <span>
          {text('ai_lab/ai_lab_panel/model_count')}：{count}
        </span>
      </PanelHeader>
      {count === 0 && (
        <ThinkingNote>
          {text('ai_lab/ai_lab_panel/empty')}
          <LegacyButton
            type="primary"
            height={36}
            padding="0 20px"
            data_report="AI2-新建模型"
            on_click={open_new_model}
          >
            {text('ai_lab/new_model')}
          </LegacyButton>
        </ThinkingNote>
      )}
      <CodeBookButton blockType="ai_lab" />
    </>
  );
}
