import { app_store, useAppSelector } from '#app/store/app_store.ts';
import { show_toast } from '#app/store/toast_state.ts';
import { document_is_in_place } from '#document/publish_resources.ts';
import { action_ai_lab_close } from '../ai_lab_state.ts';
import { AILabMain } from '../lab/ui/lab_main.tsx';
import { save_ai_model } from './model_commands.ts';
import type { AILabModelRecord } from './model_record.ts';

async function save(record: AILabModelRecord, has_finished_training: boolean) {
  await document_is_in_place();
  // By an earlier click, or with its project.
  if (!app_store.get_state().ai_lab_state.visible) return;
  app_store.dispatch(action_ai_lab_close());
  save_ai_model(record);
  if (has_finished_training) {
    app_store.dispatch(show_toast({ content: 'ai_lab/blocks_generated_based_on_trained_model', type: 'success' }));
  }
}

/** The lab over the editor, and what becomes of the model that it leaves. */
export function AILabContainer() {
  const record = useAppSelector((state) => state.ai_lab_state.record);
  const cancel = () => app_store.dispatch(action_ai_lab_close());
  return <AILabMain record={record} on_save={save} on_cancel={cancel} />;
}
