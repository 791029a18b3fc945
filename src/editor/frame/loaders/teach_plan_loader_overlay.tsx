import { useEffect } from 'react';
import { useDispatch } from 'react-redux';
import { useAppSelector } from '#app/store/app_store.ts';
import {
  cancel_loading_teach_plan,
  set_completed_teach_plan_item,
  set_loading_state,
} from '#app/store/common_state.ts';
import { useText } from '#ui_kit/use_text.ts';
import { LoaderOverlay } from './loader_overlay.tsx';

/** A teaching plan is being written. */
export function TeachPlanLoaderOverlay() {
  const progress = useAppSelector((state) => state.common_state.loading_teach_plan_progress);
  const { all_teach_plan_item: total, completed_teach_plan_item: done } = progress;
  const dispatch = useDispatch();
  const text = useText();
  useEffect(() => {
    dispatch(set_completed_teach_plan_item(0));
  }, [dispatch]);
  const cancel = () => {
    dispatch(set_loading_state({ loading_state: 'cancel_loading_teach_plan' }));
    dispatch(cancel_loading_teach_plan());
  };
  return (
    <LoaderOverlay
      done={done}
      total={total}
      slow_after={1040}
      render_text={(is_slow) =>
        `${text(is_slow ? 'teach_plan/load/generate_cancel' : 'teach_plan/load/generate')}(${done}/${total})`
      }
      cancel_text={text('teach_plan/cancel')}
      on_cancel={cancel}
    />
  );
}
