import type { ReactNode } from 'react';
import { ZuiButton } from '#ui_kit/buttons/zui_button.tsx';
import { CommonDropDownButton, Icon, IntlInput, LegacyButton, ThemedSpinner } from '#ui_kit/ui_kit_index.ts';
import { useText } from '#ui_kit/use_text.ts';
import { Held } from './held_state.tsx';

const Noted = ({ note, children }: { note: string; children: ReactNode }) => (
  <div className="noted">
    {children}
    <small>{note}</small>
  </div>
);

/** Every control in every state, held still. */
export function StateTable() {
  const text = useText();
  const action = (type: string, label: string) => (disable?: boolean) => (
    <LegacyButton type={type} width={120} height={36} disable={disable}>
      {text(label)}
    </LegacyButton>
  );
  const quiet = (props: { disable?: boolean; is_selected?: boolean } = {}) => (
    <LegacyButton type="dark4" width={32} height={32} tooltip="stage/grid" {...props}>
      <Icon id="#stage_grid" size={20} />
    </LegacyButton>
  );
  const name = text('default_tpx/new_project_name');
  const field = (props = {}) => <IntlInput value={name} aria-label={name} width={172} {...props} />;
  const choice = (props = {}) => (
    <CommonDropDownButton icon_prefix="#iconxuanzhuan" value="properties_panel/free_rotate" {...props} />
  );

  const rows: [title: string, draw: (disable?: boolean) => ReactNode, extra?: ReactNode][] = [
    [
      'Main',
      action('primary', 'header/save'),
      <Noted key="busy" note="busy">
        <LegacyButton type="primary" width={120} height={36} aria-label={text('header/save')}>
          <ThemedSpinner size={16} theme_color="10" />
        </LegacyButton>
      </Noted>,
    ],
    ['Second', action('primary-outline', 'sprites/delete/cancel')],
    ['Takes away', action('danger', 'sprites/delete/delete')],
    [
      'Quiet',
      (disable) => quiet({ disable }),
      <Noted key="on" note="on">
        {quiet({ is_selected: true })}
      </Noted>,
    ],
    [
      'Input',
      (disable) => field({ disable }),
      <Noted key="search" note="search">
        <IntlInput
          placeholder="material_dialog/header/search_placeholder"
          icons_prefix={[{ img: '#iconicon-search', size: 16 }]}
          width={172}
        />
      </Noted>,
    ],
    ['Choice', (disabled) => choice({ disabled }), choice({ direction: 'up' })],
  ];
  return (
    <section className="states">
      <span />
      {['at rest', 'pointer over', 'pressed', 'keyboard focus', 'disabled', ''].map((state) => (
        <small key={state}>{state}</small>
      ))}
      {rows.map(([title, draw, extra]) => (
        <div key={title} className="state-row">
          <h3>{title}</h3>
          {draw()}
          <Held state="is-hover">{draw()}</Held>
          {title === 'Input' ? (
            <Noted note="in use">
              <Held state="ZUI-input-focus">{field({ clear_btn: true })}</Held>
            </Noted>
          ) : (
            <Held state="is-hover is-pressed">{draw()}</Held>
          )}
          {title === 'Input' ? (
            <Noted note="">
              <IntlInput value="" aria-label={name} width={172} is_error />
              <div className="ZUI-input-alert">{text('name_error/empty_error')}</div>
            </Noted>
          ) : (
            <Held state="is-focus">{draw()}</Held>
          )}
          {draw(true)}
          {extra ?? <span />}
        </div>
      ))}
      <div className="state-row">
        <h3>Sizes</h3>
        {(['lg', 'md', 'sm', 'esm'] as const).map((size) => (
          <ZuiButton key={size} size={size}>
            {text('header/save')}
          </ZuiButton>
        ))}
        <ZuiButton type="secondary">{text('sprites/delete/cancel')}</ZuiButton>
        <ZuiButton type="transparent-fb">{text('sprites/delete/cancel')}</ZuiButton>
      </div>
      <div className="state-row">
        <h3>Kinds</h3>
        {['dark', 'dark3', 'light', 'primary-light-dis', 'warning', 'warning-outline'].map((type) => (
          <LegacyButton key={type} type={type} width={120} height={32} disable={type === 'primary-light-dis'}>
            {type}
          </LegacyButton>
        ))}
      </div>
    </section>
  );
}
