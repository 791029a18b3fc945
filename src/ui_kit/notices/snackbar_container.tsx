import { useDispatch } from 'react-redux';
import { useAppSelector } from '#app/store/app_store.ts';
import { class_names } from '#ui_kit/class_names.ts';
import { Snackbar } from './snackbar.tsx';
import { hide_snackbar } from './snackbar_state.ts';

/** The snackbars of the store, at the right edge of the window. A stage in full screen hides them. */
export function SnackbarContainer() {
  const snackbars = useAppSelector((state) => state.snackbar_state.snackbars);
  const is_full_screen = useAppSelector((state) => state.theatre_state.full_screen);
  const dispatch = useDispatch();
  return (
    <div className={class_names('snackbars', is_full_screen && 'hidden')}>
      {snackbars.map((snackbar) => (
        <Snackbar key={snackbar.id} snackbar={snackbar} remove={() => dispatch(hide_snackbar(snackbar.id))} />
      ))}
    </div>
  );
}
