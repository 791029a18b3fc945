import './context_menu_host.css';
import { useEffect, useLayoutEffect, useRef } from 'react';
import { useDispatch } from 'react-redux';
import { useAppSelector } from '#app/store/app_store.ts';
import { useOwnFocus } from '#ui_kit/keep_focus.ts';
import { hide_context_menu } from './context_menu_state.ts';
import { IntlMenu } from './intl_menu.tsx';
import { fit_in } from './menu_place.ts';

/** The right-click menu at the requested place, inside the window. Any click on its layer closes it, after the clicked item's action. */
export function ContextMenuHost() {
  const { x, y, x_end, y_end, menu_items, check_type, enable_mouse_event } = useAppSelector(
    (state) => state.context_menu_state,
  );
  const dispatch = useDispatch();
  const frame = useRef<HTMLDivElement>(null);
  const menu = useRef<HTMLElement>(null);
  const opener = useRef(document.activeElement);
  const hide = () => dispatch(hide_context_menu());

  useLayoutEffect(() => {
    if (!frame.current) return;
    menu.current = frame.current.firstElementChild as HTMLElement;
    const { offsetWidth, offsetHeight } = menu.current;
    frame.current.style.left = `${fit_in(innerWidth, offsetWidth, x, x_end)}px`;
    frame.current.style.top = `${fit_in(innerHeight, offsetHeight, y, y_end)}px`;
  }, [x, y, x_end, y_end]);
  useOwnFocus(menu, true);

  useEffect(() => {
    if (!enable_mouse_event) return;
    const listening = new AbortController();
    const options = { signal: listening.signal, capture: true };
    const button = opener.current?.closest('button');
    const hide_on_press_outside = ({ target }: PointerEvent) => {
      if (!frame.current?.contains(target as Node) && !button?.contains(target as Node)) dispatch(hide_context_menu());
    };
    document.addEventListener('pointerdown', hide_on_press_outside, options);
    // A click on the button that has opened the menu closes it.
    const hide_by_button = (event: Event) => {
      event.stopPropagation();
      dispatch(hide_context_menu());
    };
    button?.addEventListener('click', hide_by_button, options);
    return () => listening.abort();
  }, [enable_mouse_event, dispatch]);

  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: the menu inside it is the control
    <div
      className={enable_mouse_event ? 'context-menu-layer no_mask' : 'context-menu-layer'}
      is-mask="true"
      // A press takes no keys from the menu.
      onMouseDown={(event) => event.preventDefault()}
      onClick={hide}
      onContextMenu={hide}
      // By then the focus is back at what has opened the menu, and Tab goes on from there.
      onKeyDown={({ key }) => ['Escape', 'Tab'].includes(key) && hide()}
    >
      <div ref={frame} className="context-menu-frame">
        <IntlMenu items={menu_items} show="always" position={{}} checked_style={check_type} />
      </div>
    </div>
  );
}
