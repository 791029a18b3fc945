import { type ReactNode, useLayoutEffect, useRef } from 'react';

const states = { ':hover': 'is-hover', ':active': 'is-pressed', ':focus-visible': 'is-focus' };

const rules_of = (group: CSSStyleSheet | CSSLayerBlockRule): CSSRule[] =>
  [...group.cssRules].flatMap((rule) => (rule instanceof CSSLayerBlockRule ? rules_of(rule) : rule));

/** Writes the rules of the page for pointer, press and focus once more, for classes that hold the state still. */
export function write_held_states() {
  const rules = [...document.styleSheets].flatMap((sheet) => rules_of(sheet));
  const held = rules
    .filter((rule) => rule instanceof CSSStyleRule && /:(hover|active|focus-visible)/.test(rule.cssText))
    .map((rule) =>
      Object.entries(states).reduce((text, [state, name]) => text.replaceAll(state, `.${name}`), rule.cssText),
    );
  const style = document.getElementById('held_states') ?? document.createElement('style');
  style.id = 'held_states';
  style.textContent = held.join('\n');
  document.head.append(style);
}

/** Shows the control inside it as it looks in a state. */
export function Held({
  state,
  of = 'button, .ZUI-input-wrap, .drop-down-button',
  children,
}: {
  state: string;
  of?: string;
  children: ReactNode;
}) {
  const holder = useRef<HTMLSpanElement>(null);
  useLayoutEffect(() => {
    for (const name of state.split(' ')) holder.current?.querySelector(of)?.classList.add(name);
  });
  return (
    <span ref={holder} className="held">
      {children}
    </span>
  );
}
