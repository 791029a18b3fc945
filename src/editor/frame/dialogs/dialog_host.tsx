import { type ErrorInfo, Suspense, useEffect, useState } from 'react';
import { useSelector } from 'react-redux';
import { ErrorBoundary } from '#app/start/error_boundary.tsx';
import { app_store, type RootState } from '#app/store/app_store.ts';
import { FullMask } from '#ui_kit/dialogs/full_mask.tsx';
import { show_toast } from '#ui_kit/notices/toast_state.ts';
import { close_dialog } from './dialog_state.ts';
import { build_dialog_table } from './dialog_table.ts';
import { SaveFailDialog } from './save_fail_dialog.tsx';

/** Draws the open dialogs, in the order in which their types were first shown. */
export function DialogHost() {
  const display = useSelector((state: RootState) => state.dialog_state.display);
  const [table, set_table] = useState(build_dialog_table);
  const is_starting = useFirstMoment();

  const give_up_latest_dialog = (_error: Error, _info: ErrorInfo, reset: () => void) => {
    set_table(build_dialog_table);
    app_store.dispatch(show_toast({ content: 'bad_network_notice', type: 'error' }));
    const { latest_dialog } = app_store.get_state().dialog_state;
    if (latest_dialog) app_store.dispatch(close_dialog({ dialog_type: latest_dialog }));
    setTimeout(reset, 500);
  };
  return (
    <>
      {is_starting && <FullMask />}
      <ErrorBoundary on_error={give_up_latest_dialog}>
        {Object.keys(display).map((type) => {
          const Dialog = display[type] && table[type];
          return (
            Dialog && (
              <Suspense key={type}>
                <Dialog type={type} />
              </Suspense>
            )
          );
        })}
        {display.save_fail && <SaveFailDialog />}
      </ErrorBoundary>
    </>
  );
}

/** True while the page is so young that presses are still meant for what stood there before. */
function useFirstMoment() {
  const [is_first, set_is_first] = useState(true);
  useEffect(() => {
    const timer = setTimeout(() => set_is_first(false), 400);
    return () => clearTimeout(timer);
  }, []);
  return is_first;
}
