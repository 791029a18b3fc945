import { type ReactNode, useState } from 'react';
import { app_store } from '#app/store/app_store.ts';
import { close_dialog, set_dialog_props, show_dialog } from '#app/store/dialog_state.ts';
import { show_toast, update_toast } from '#app/store/toast_state.ts';
import { check_name } from '#document/naming/name_rules.ts';
import type { ConfirmDialogSetting } from '#ui_kit/dialogs/confirm_dialog.tsx';
import { ZuiDialog } from '#ui_kit/dialogs/zui_dialog.tsx';
import { SearchInput, UnderlineInput } from '#ui_kit/inputs/input_presets.tsx';
import { ZuiInput } from '#ui_kit/inputs/zui_input.tsx';
import { show_context_menu } from '#ui_kit/menus/context_menu_state.ts';
import { show_snackbar } from '#ui_kit/notices/snackbar_state.ts';
import { ZuiToast } from '#ui_kit/notices/zui_toast.tsx';
import { ProgressCircle } from '#ui_kit/progress/progress_circle.tsx';
import { DragGuides, ExpandFooter, IntlInput, IntlMenu, LegacyButton, ThemedSpinner } from '#ui_kit/ui_kit_index.ts';
import { useText } from '#ui_kit/use_text.ts';

const { dispatch } = app_store;

const Group = ({ title, children }: { title: string; children: ReactNode }) => (
  <div className="group">
    <h3>{title}</h3>
    {children}
  </div>
);

const Act = ({ label, run }: { label: string; run: () => void }) => (
  <LegacyButton type="primary-outline" height={32} padding="0 12px" on_click={run}>
    {label}
  </LegacyButton>
);

const actor_menu = [
  {
    text: 'sprites/context_menu/copy',
    checked: true,
    on_click: () => dispatch(show_toast({ content: 'sprites/context_menu/copy' })),
  },
  { text: 'sprites/context_menu/change_name', hover_tips: 'sprites/context_menu/change_name' },
  {
    text: 'sprites/context_menu/create_group',
    disable: true,
    on_click: () => dispatch(show_toast({ content: 'disabled', disable_intl: true })),
  },
  'divider' as const,
  { text: 'sprites/context_menu/export_sprite' },
];

const settings_menu = [
  { text: 'header/language' },
  {
    text: 'header/theme',
    sub_items: [
      { text: 'header/theme/yellow', checked: true },
      { text: 'header/theme/blue', checked: false },
    ],
  },
  'divider' as const,
  { text: 'header/about' },
];

/** Things to try: what opens, closes, moves and answers. */
export function LivePieces() {
  return (
    <section className="live">
      <Group title="Menus">
        <div className="menu-holder">
          <IntlMenu items={actor_menu} show="always" checked_style="bar" position={{ position: 'relative' }} />
        </div>
        {(['on_parent_hover', 'on_parent_click'] as const).map((show) => (
          <div key={show} className="menu-holder">
            <Act label={show} run={() => {}} />
            <IntlMenu items={settings_menu} show={show} checked_style="bar" />
          </div>
        ))}
        {/* biome-ignore lint/a11y/noStaticElementInteractions: an area to press with the right button */}
        <div
          className="menu-area"
          onContextMenu={(event) => {
            event.preventDefault();
            dispatch(show_context_menu({ x: event.pageX, y: event.pageY - scrollY, menu_items: actor_menu }));
          }}
        >
          Right click
        </div>
      </Group>
      <Notices />
      <Dialogs />
      <Inputs />
      <Group title="Progress">
        <div className="row">
          <ThemedSpinner size={32} theme_color={['0', 's2']} />
          <ProgressCircle size="48" lineWidth="35" progress={65} showPercentage={false} roundedStroke />
          <ProgressCircle size="64" progress={65} />
        </div>
        <h3>Where a dragged item lands</h3>
        <div className="guide-holder guides-x">{DragGuides('x')}</div>
        <h3>Foot of a list</h3>
        <ListFoot />
      </Group>
    </section>
  );
}

function ListFoot() {
  const [is_expanded, set_is_expanded] = useState(false);
  return (
    <div style={{ width: 160 }}>
      <ExpandFooter
        label="Sprites"
        has_items
        is_expanded={is_expanded}
        on_expand_btn_click={() => set_is_expanded(!is_expanded)}
      />
    </div>
  );
}

const raise_progress = () => {
  dispatch(
    show_toast({
      id: 'kit',
      content: 'wait_for_saving',
      type: 'progress',
      progress: 20,
      timeout: false,
      close_on_progress_complete: true,
    }),
  );
  for (const step of [1, 2, 3, 4])
    setTimeout(() => dispatch(update_toast({ id: 'kit', progress: 20 + step * 20 })), step * 500);
};

const Notices = () => (
  <Group title="Notices">
    <Act label="Done" run={() => dispatch(show_toast({ content: 'project/save_success', type: 'success' }))} />
    <Act
      label="Failed"
      run={() =>
        dispatch(
          show_toast({
            content: 'save_fail_dialog/error',
            type: 'error',
            timeout: false,
            btn: { text: 'save_fail/retry', on_click: (close) => close() },
          }),
        )
      }
    />
    <Act label="Loading" run={() => dispatch(show_toast({ content: 'wait_for_saving', type: 'loading' }))} />
    <Act label="Progress" run={raise_progress} />
    <Act
      label="Outside the store"
      run={() =>
        ZuiToast.error({ content: 'ZuiToast', duration: 'persist', btn: ['retry', 'close'], uniqueType: 'kit' })
      }
    />
    <Act
      label="Snackbar"
      run={() =>
        dispatch(
          show_snackbar({ title: 'upload_error/upload_fail', content: 'backpack/notice/tpxp_limit', type: 'common' }),
        )
      }
    />
    <Act
      label="Reminder"
      run={() => dispatch(show_snackbar({ title: '', content: 'save_snackbar/timed_auto_save_info', type: 'save' }))}
    />
  </Group>
);

function ask(setting: ConfirmDialogSetting) {
  dispatch(set_dialog_props({ confirm_dialog_setting: setting }));
  dispatch(show_dialog({ dialog_type: 'confirm' }));
}
const answer = (text: string, type?: string) => ({
  text,
  type,
  callback: () => {
    dispatch(show_toast({ content: text, type: 'notice' }));
    dispatch(close_dialog({ dialog_type: 'confirm' }));
  },
});

function ask_for_name() {
  const close = () => dispatch(close_dialog({ dialog_type: 'common_input' }));
  dispatch(
    set_dialog_props({
      common_input_dialog_setting: {
        title: 'sprites/context_menu/change_name',
        label: 'name_util/name',
        default_value: 'Velmora',
        input_props: { max_length: 20 },
        validator: (typed) => (typed.includes('#') ? 'name_error/char_error' : undefined),
        btn_left: { text: 'save_fail/cancel', callback: close },
        btn_right: { text: 'procedure_rename_dialog/confirm', callback: close },
      },
    }),
  );
  dispatch(show_dialog({ dialog_type: 'common_input' }));
}

function Dialogs() {
  const text = useText();
  const [is_open, set_is_open] = useState(false);
  const ask_outside = () => {
    const close = ZuiDialog.options({
      title: text('save_fail_dialog/error'),
      content: text('wait_for_saving'),
      top: 'center',
      onCancel: () => close(),
      onSecondary: () => close(),
      onPrimary: () => close(),
    });
  };
  return (
    <Group title="Dialogs">
      <Act
        label="Two answers"
        run={() =>
          ask({
            intl_title: text('sprites/delete_title', { name: 'Velmora_Ju...' }),
            tip: 'sprites/delete_tips',
            disable_close_btn: true,
            btn_left: { ...answer('sprites/delete/cancel'), is_cancel: true },
            btn_right: answer('sprites/delete/delete', 'danger'),
          })
        }
      />
      <Act
        label="Three answers"
        run={() =>
          ask({
            title: 'save_fail_dialog/error',
            tip: 'sprites/delete_tips',
            btn_left: answer('save_fail/cancel'),
            btn_mid: answer('save_fail/retry'),
            btn_right: answer('header/save'),
          })
        }
      />
      <Act
        label="Done"
        run={() => ask({ type: 'success', tip_center: 'project/save_success', btn_right: answer('tpx_dialog/ok') })}
      />
      <Act label="One line of text" run={ask_for_name} />
      <Act label="Loaded when needed" run={() => dispatch(show_dialog({ dialog_type: 'open_v3' }))} />
      <Act label="Outside the store" run={ask_outside} />
      <Act label="Kit dialog" run={() => set_is_open(true)} />
      <ZuiDialog show={is_open} closeBtn header={text('save_fail_dialog/error')} onClose={() => set_is_open(false)}>
        {text('wait_for_saving')}
      </ZuiDialog>
    </Group>
  );
}

function Inputs() {
  const text = useText();
  const [project_name, set_project_name] = useState(text('default_tpx/new_project_name'));
  const [typed, set_typed] = useState(project_name);
  const [told, set_told] = useState<string[]>([]);
  const take_name = () => {
    const { name, notice_content, type } = check_name(typed, project_name);
    if (notice_content) dispatch(show_toast({ content: notice_content, type }));
    set_project_name(name);
    set_typed(name);
  };
  return (
    <Group title="Inputs">
      <IntlInput
        value={typed}
        aria-label="Project name"
        clear_btn
        tooltip
        max_length={20}
        width={220}
        on_change={(event) => {
          set_typed(event.currentTarget.value);
          set_told([...told, event.currentTarget.value]);
        }}
        on_blur={take_name}
      />
      <small>Changes told: {told.slice(-3).join(', ') || 'none'}</small>
      <ZuiInput label={text('name_util/name')} clearBtn inputStyle={{ width: 220, height: 36 }} />
      <ZuiInput
        aria-label="Checked"
        inputStyle={{ width: 220 }}
        placeholder="a-z"
        linter={(value) => /^[a-z]*$/.test(value)}
        lintAlert={text('name_error/char_error')}
      />
      <SearchInput placeholder={text('material_dialog/header/search_placeholder')} inputStyle={{ width: 220 }} />
      <UnderlineInput placeholder={text('name_util/name')} inputStyle={{ width: 220 }} />
      <ZuiInput type="textarea" size="sm" maxLength={200} aria-label="Long text" value={undefined} />
    </Group>
  );
}
