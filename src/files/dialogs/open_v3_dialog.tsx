import { useLayoutEffect } from 'react';
import { useDispatch } from 'react-redux';
import { get_client_config } from '#app/config/client_config.ts';
import { useAppSelector } from '#app/store/app_store.ts';
import { close_dialog } from '#app/store/dialog_state.ts';
import { open_url } from '#app/utils/navigation.ts';
import image from '#ui_kit/mascot/velmora_think.svg';
import { DialogActions, DialogFrame } from '#ui_kit/ui_kit_index.ts';
import { useText } from '#ui_kit/use_text.ts';
import { set_open_v3_dialog } from './open_v3_dialog_state.ts';

/** Asks how to open a work of the editor before this one: opening it upgrades it for good. */
export function OpenV3DialogComponent({ type }: { type: string }) {
  const { open_callback, new_copy_callback } = useAppSelector((state) => state.open_v3_dialog_state);
  const dispatch = useDispatch();
  const text = useText();
  useLayoutEffect(() => () => void dispatch(set_open_v3_dialog({})), [dispatch]);
  const close = () => dispatch(close_dialog({ dialog_type: type }));
  const answer = (callback?: () => void) => () => {
    callback?.();
    close();
  };
  return (
    <DialogFrame
      image={<img src={image} alt="" />}
      title={text('project_open_v3/title')}
      close_btn
      on_request_close={close}
    >
      <p>
        {text('project_open_v3/hint1')}{' '}
        <button
          type="button"
          className="dialog-link"
          onClick={() => open_url(`${get_client_config().community}/tavlon4/new_block_rules`)}
        >
          {text('project_open_v3/hint2')}
        </button>
      </p>
      <p>{text('project_open_v3/hint3')}</p>
      <DialogActions
        back={{
          label: text('project_open_v3/open'),
          type: 'warning-outline',
          data_report: 'tpx兼容-直接打开',
          on_click: answer(open_callback),
        }}
        action={{
          label: text('project_open_v3/copy'),
          type: 'warning',
          data_report: 'tpx兼容-新建副本打开',
          on_click: answer(new_copy_callback),
        }}
      />
    </DialogFrame>
  );
}
