import { useLayoutEffect, useState } from 'react';
import { app_store, useAppSelector } from '#app/store/app_store.ts';
import { close_dialog } from '#app/store/dialog_state.ts';
import { dialogs } from '#ui_kit/dialogs/dialogs.ts';
import { FullMask } from '#ui_kit/dialogs/full_mask.tsx';
import { OnDemand } from '#ui_kit/on_demand.tsx';
import { SaveFailDialog } from './save_fail_dialog.tsx';

/** These lie above all others, whenever they were opened. */
const ON_TOP = ['save_fail', 'confirm'];

/** Draws the open dialogs, in the order in which their types were first shown. */
export function DialogHost() {
  const display = useAppSelector((state) => state.dialog_state.display);
  const is_starting = useFirstMoment();

  return (
    <>
      {is_starting && <FullMask />}
      {Object.keys(display).map((type) => display[type] && !ON_TOP.includes(type) && <Dialog key={type} type={type} />)}
      {display.save_fail && <SaveFailDialog />}
    </>
  );
}

function Dialog({ type }: { type: string }) {
  const close = () => app_store.dispatch(close_dialog({ dialog_type: type }));
  return <OnDemand source={dialogs.get(type)} props={{ type }} on_fail={close} is_modal />;
}

/** True while the page is so young that presses are still meant for what stood there before. */
function useFirstMoment() {
  const [is_first, set_is_first] = useState(true);
  // Ahead of all that the parts of the editor do once they are drawn.
  useLayoutEffect(() => {
    const timer = setTimeout(() => set_is_first(false), 400);
    return () => clearTimeout(timer);
  }, []);
  return is_first;
}
