/*
 * Shows the header's co-editing button and opens or closes the panel below it. One flag holds the
 * state: a click changes it once has_user agrees, and while it is set, listeners on the window
 * clear it. The panel receives the same close function, which also serves when its code fails to
 * load.
 */
import { useEffect, useState } from 'react';
import { has_user } from '#app/ask_to_sign_in.ts';
import { OnDemand } from '#ui_kit/on_demand.tsx';
import { Icon, LegacyButton } from '#ui_kit/ui_kit_index.ts';
import { useText } from '#ui_kit/use_text.ts';

const NAME = 'coll/project/collaboration';
/** The menu of a member's row lies outside the panel. */
const OWN_AREA = '#coll_button, [role=menu]';

const coll_panel = { load: async () => (await import('./coll_panel.tsx')).CollPanel };

/** The header's button, and the panel that hangs from it until the user turns elsewhere. */
export function CollButton() {
  const [is_open, set_open] = useState(false);
  const text = useText();
  useEffect(() => {
    if (!is_open) return;
    const listening = new AbortController();
    // Capturing lets the listeners see an event even if an element further in stops it, and the
    // one signal removes all three.
    const options = { capture: true, signal: listening.signal };
    // The button counts as inside; otherwise the press would close the panel and the click after
    // it would open it again.
    const close_outside = ({ target }: Event) => (target as Element).closest(OWN_AREA) || set_open(false);
    addEventListener('pointerdown', close_outside, options);
    // By the time Tab is released the focus has moved, so the target is the element it arrived at.
    addEventListener('keyup', (event) => event.key === 'Tab' && close_outside(event), options);
    addEventListener('keydown', ({ key }) => key === 'Escape' && set_open(false), options);
    return () => listening.abort();
  }, [is_open]);

  const close = () => set_open(false);
  async function toggle() {
    if (await has_user()) set_open(!is_open);
  }
  return (
    <div id="coll_button" className="header-menu">
      <LegacyButton
        type="light-header"
        width={64}
        height={52}
        tooltip={is_open ? undefined : NAME}
        aria-label={text(NAME)}
        aria-expanded={is_open}
        data_report="协作-点击总量"
        on_click={toggle}
      >
        <Icon id="#iconicn_team" size={26} />
      </LegacyButton>
      {is_open && <OnDemand source={coll_panel} props={{ close }} on_fail={close} />}
    </div>
  );
}
