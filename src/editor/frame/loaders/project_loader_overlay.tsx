import { useDispatch } from 'react-redux';
import { useAppSelector } from '#app/store/app_store.ts';
import { action_set_cancel_resource_state } from '#files/load/load_progress_state.ts';
import { reset_resource_fetches } from '#files/load/reset_resource_fetches.ts';
import { useText } from '#ui_kit/use_text.ts';
import { LoaderOverlay } from './loader_overlay.tsx';

/** A project is being loaded. */
export function ProjectLoaderOverlay() {
  const { load_resource, loaded_resource, is_cancel } = useAppSelector((state) => state.load_progress_state);
  const dispatch = useDispatch();
  const text = useText();
  const is_counting = loaded_resource > 0 && loaded_resource < load_resource;
  const count = is_counting ? `(${loaded_resource}/${load_resource})` : '';
  const cancel = () => {
    reset_resource_fetches();
    dispatch(action_set_cancel_resource_state());
  };
  return (
    <LoaderOverlay
      done={loaded_resource}
      total={load_resource}
      slow_after={3000}
      render_text={(is_slow) =>
        text(is_slow ? 'tpx_loader/file_loading_cancel' : 'tpx_loader/file_loading_images') + count
      }
      cancel_text={text('tpx_loader/cancel')}
      on_cancel={is_cancel ? undefined : cancel}
    />
  );
}
