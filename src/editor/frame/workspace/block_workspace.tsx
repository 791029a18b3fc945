import './block_workspace.css';
import { useEffect } from 'react';
import { useAppSelector } from '#app/store/app_store.ts';
import { init_block_editor } from '#blocks/engine/block_editor.ts';
import {
  FlyoutWidgetContainer,
  install_flyout_widgets,
} from '#editor/panels/flyout_widgets/flyout_widget_container.tsx';
import { Plyk } from '#plyk';
import { stop_if_running } from '#runtime/control/run_control.ts';
import { RunType } from '#runtime/control/run_state.ts';
import { class_names } from '#ui_kit/class_names.ts';
import { Icon } from '#ui_kit/icons/icon.tsx';
import { useText } from '#ui_kit/use_text.ts';
import { BlockValue } from './block_value.tsx';
import { can_edit_blocks } from './can_edit_blocks.ts';
import { paste_after_load } from './paste_after_load.ts';

/** What belongs to the block area: a press there leaves open what is being edited. */
const BLOCK_AREA = '#content_blockly, #tavlon_widget, .blocklyWidgetDiv';

/** The block workspace with everything that lies over it. The editor has one, for as long as the page lives. */
export function BlockWorkspaceContainer() {
  useEffect(() => {
    install_flyout_widgets();
    init_block_editor();
    const finish_editing = ({ target }: PointerEvent) => {
      if (!(target as Element).closest(BLOCK_AREA)) Plyk.widget_div.hide();
    };
    window.addEventListener('pointerdown', finish_editing, { capture: true });
    window.addEventListener('keydown', paste_after_load);
    return () => {
      window.removeEventListener('pointerdown', finish_editing, { capture: true });
      window.removeEventListener('keydown', paste_after_load);
    };
  }, []);
  const has_keys = useAppSelector(can_edit_blocks);
  useEffect(() => Plyk.mainWorkspace?.set_hotkey_enable(has_keys), [has_keys]);
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: the workspace opens menus of its own
    <div className="block-workspace" onContextMenu={(event) => event.preventDefault()}>
      <div id="workspace" />
      <FlyoutWidgetContainer />
      <BlockValue />
      <RunMask />
      <LoadingMask />
      <Trashcan />
    </div>
  );
}

/** The wheel is for the blocks below. React's listeners could not keep it from zooming the page. */
function pass_wheel_on(mask: HTMLElement | null) {
  const pass_on = (event: WheelEvent) => {
    event.preventDefault();
    Plyk.mainWorkspace?.svg_root.dispatchEvent(new WheelEvent('wheel', event));
  };
  mask?.addEventListener('wheel', pass_on, { passive: false });
}

/** While the project runs, the blocks can be looked at; a press stops it. */
function RunMask() {
  const is_running = useAppSelector((state) => state.run_state.run_state === RunType.global);
  const has_snackbar = useAppSelector((state) => state.snackbar_state.snackbars.length > 0);
  const text = useText();
  useEffect(() => {
    // An open flyout would cover scripts, and could not be closed.
    if (is_running) Plyk.utils.hide_chaff();
  }, [is_running]);
  return (
    <button
      ref={pass_wheel_on}
      type="button"
      className={class_names('run-mask', is_running ? 'mask_show' : 'mask', has_snackbar && 'below-snackbar')}
      onClick={() => stop_if_running()}
    >
      <span className="mask-note">
        <Icon id="#iconicon_save_loading" size={20} auto_rotate />
        {text('stop_to_modify_block')}
      </span>
    </button>
  );
}

function LoadingMask() {
  const text = useText();
  return (
    <div id="blockly_loading">
      <span className="mask-note">
        <Icon id="#iconicon_save_loading" size={20} auto_rotate />
        {text('blockly/blockly_loading/tips')}
      </span>
    </div>
  );
}

/** Lies over the toolbox while a block is dragged: dropped there, the block is gone. */
function Trashcan() {
  return (
    <div className="blockly-trashcan" aria-hidden="true">
      <Icon id="#iconlajitonggai" size={32} class_name="trashcan-cover" />
      <Icon id="#iconlajitongshen" size={34} class_name="trashcan-body" />
    </div>
  );
}
