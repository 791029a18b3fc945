import './release_dialog.css';
import { useCallback, useEffect, useRef, useState } from 'react';
import { is_desktop_app } from '#app/desktop/desktop_bridge.ts';
import { app_store, useAppSelector } from '#app/store/app_store.ts';
import { close_dialog } from '#app/store/dialog_state.ts';
import { show_toast } from '#app/store/toast_state.ts';
import type { DialogAction } from '#ui_kit/dialogs/dialog_actions.tsx';
import { DialogActions, DialogFrame } from '#ui_kit/ui_kit_index.ts';
import { useText } from '#ui_kit/use_text.ts';
import { CENTRED } from '../cover/framing.ts';
import { CoEditors } from './co_editors.tsx';
import { after_release, release } from './release.ts';
import { load_co_editors, load_published_choices } from './release_choices.ts';
import { ReleaseCover } from './release_cover.tsx';
import { ForkField, LabelsField, NameField, TextField } from './release_fields.tsx';
import { ReleaseSuccess } from './release_success.tsx';

/** Publishes the open work, which is saved to the cloud, or updates it. */
export function ReleaseDialogComponent({ type: dialog_type }: { type: string }) {
  const text = useText();
  const { work_id = '', published_status, is_coll_work } = useAppSelector((state) => state.project_state);
  const [phase, set_phase] = useState<'form' | 'releasing' | 'released'>('form');
  const [framing, set_framing] = useState(CENTRED);
  const [typed_name, set_typed_name] = useState<string>();
  // As the dialog found it: a first release does not end under the title of an update.
  const [is_published] = useState(published_status === 1);
  const [is_loaded, set_loaded] = useState(!is_published);
  const form = useRef<HTMLDivElement>(null);
  /** Tells whether what is published is known. */
  const loading = useRef<Promise<boolean>>(undefined);
  const load = useCallback(() => {
    loading.current = Promise.all([load_published_choices(work_id), load_co_editors(work_id)]).then(
      () => true,
      () => false,
    );
    loading.current.then((is_known) => is_known && set_loaded(true));
    return loading.current;
  }, [work_id]);
  useEffect(() => void load(), [load]);
  const close = () => app_store.dispatch(close_dialog({ dialog_type }));

  async function start_release(with_next_step: boolean) {
    if (phase !== 'form') return;
    set_phase('releasing');
    // Else empty texts would be published over those that are. What could not be loaded is asked for again.
    if (!(await loading.current) && !(await load())) return set_phase('form');
    if (work_id !== app_store.get_state().project_state.work_id) return;
    const payload = await release(work_id, framing);
    if (!payload) return set_phase('form');
    // The author may have closed this dialog, and opened another one.
    const is_open = form.current !== null;
    if (is_open && is_desktop_app()) return set_phase('released');
    if (is_open) close();
    const content = `release_dialog/${is_published ? 'update' : 'release'}_project_success`;
    app_store.dispatch(show_toast({ content, type: 'success', timeout: 2000 }));
    if (with_next_step && !is_desktop_app()) after_release(payload);
  }

  const answer = (label: string, report: string, with_next_step: boolean): DialogAction => ({
    label: text(`release_dialog/${label}`),
    disable: typed_name === '',
    is_busy: phase === 'releasing',
    data_report: phase === 'form' ? report : undefined,
    on_click: () => start_release(with_next_step),
  });

  return (
    <DialogFrame
      class_name="release-dialog"
      is_window
      title={text(`release_dialog/${is_published ? 'update' : 'release'}_dialog_title`)}
      close_btn
      on_request_close={close}
    >
      {phase === 'released' ? (
        <ReleaseSuccess work_id={work_id} />
      ) : (
        <div ref={form} className="release-form">
          <div inert={phase === 'releasing' || !is_loaded}>
            <ReleaseCover work_id={work_id} framing={framing} on_frame={set_framing} />
            <LabelsField />
          </div>
          <div className="release-details" inert={phase === 'releasing' || !is_loaded}>
            <NameField typed={typed_name} on_type={set_typed_name} />
            <TextField field="work_introduction" />
            <TextField field="operation_description" />
            <ForkField />
            {is_coll_work && <CoEditors />}
          </div>
          <DialogActions
            other={
              is_published && !is_desktop_app() ? answer('update_and_to_community', '更新-跳转到社区', true) : undefined
            }
            action={answer(is_published ? 'confirm_update' : 'confirm_release', '发布-确认发布', !is_published)}
          />
        </div>
      )}
    </DialogFrame>
  );
}
