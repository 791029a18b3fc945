import { type ErrorInfo, Suspense, useEffect, useState } from 'react';
import { app_store, useAppSelector } from '#app/store/app_store.ts';
import { close_dialog } from '#app/store/dialog_state.ts';
import { forget_component, useComponent } from '#ui_kit/component_source.ts';
import { dialogs } from '#ui_kit/dialogs/dialogs.ts';
import { FullMask } from '#ui_kit/dialogs/full_mask.tsx';
import { ErrorBoundary } from '#ui_kit/error_boundary.tsx';
import { show_error_toast } from '#ui_kit/notices/show_error_toast.ts';
import { SaveFailDialog } from './save_fail_dialog.tsx';

/** These lie above all others, whenever they were opened. */
const ON_TOP = ['save_fail', 'confirm'];

/** Draws the open dialogs, in the order in which their types were first shown. */
export function DialogHost() {
  const display = useAppSelector((state) => state.dialog_state.display);
  const is_starting = useFirstMoment();

  const give_up_latest_dialog = (_error: Error, _info: ErrorInfo, reset: () => void) => {
    show_error_toast('bad_network_notice');
    const { latest_dialog } = app_store.get_state().dialog_state;
    // Open dialogs are mounted again after the reset anyway.
    for (const source of dialogs.entries.values()) forget_component(source);
    if (latest_dialog) app_store.dispatch(close_dialog({ dialog_type: latest_dialog }));
    setTimeout(reset, 500);
  };
  return (
    <>
      {is_starting && <FullMask />}
      <ErrorBoundary on_error={give_up_latest_dialog}>
        {Object.keys(display).map(
          (type) => display[type] && !ON_TOP.includes(type) && <Dialog key={type} type={type} />,
        )}
        {display.save_fail && <SaveFailDialog />}
      </ErrorBoundary>
    </>
  );
}

function Dialog({ type }: { type: string }) {
  const Component = useComponent(dialogs.get(type));
  return (
    <Suspense>
      <Component type={type} />
    </Suspense>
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
