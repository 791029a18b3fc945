import type { CSSProperties } from 'react';
import type { MobileList } from '#phone_protocol';
import { useText } from '#ui_kit/use_text.ts';
import { PHONES, PhoneImage } from '../phones.tsx';

const Dot = () => <span className="pairing-dot" />;

const Computer = () => (
  <svg viewBox="0 0 72 52" width={72} aria-hidden="true">
    <rect x="6" width="60" height="44" rx="5" fill="var(--ink-soft)" />
    <rect x="10" y="4" width="52" height="36" rx="2" fill="var(--tint-strong)" />
    <path d="M31 15v14l12-7z" fill="var(--accent)" />
    <path d="M0 46h72q0 6-6 6H6q-6 0-6-6" fill="var(--ink-off)" />
  </svg>
);

const Signal = ({ is_broken }: { is_broken: boolean }) => (
  <svg viewBox="0 0 32 32" width={32} fill="none" strokeWidth={3} strokeLinecap="round" aria-hidden="true">
    {is_broken ? (
      <path d="M16 9v8m0 6v0M16 2a14 14 0 1 0 .01 0" stroke="var(--error)" />
    ) : (
      <path d="M3 12a19 19 0 0 1 26 0M8 17a12 12 0 0 1 16 0M13 22a5 5 0 0 1 6 0m-3 5v0" stroke="var(--accent)" />
    )}
  </svg>
);

/** A card for each player; until the first has come, the way from the computer to the phone. The sheet shows one. */
export function PairingStatus({ mobile_list, is_broken }: { mobile_list: MobileList; is_broken: boolean }) {
  const text = useText();
  const way = Object.entries({
    computer: <Computer />,
    first_dot: <Dot />,
    second_dot: <Dot />,
    signal: <Signal is_broken={is_broken} />,
    third_dot: <Dot />,
    fourth_dot: <Dot />,
    phone: <PhoneImage color="var(--ink-soft)" width={64} />,
  });
  return (
    <div className="pairing-status">
      <div className="pairing-way" data-broken={is_broken}>
        {way.map(([name, piece], index) => (
          <div key={name} className="pairing-piece" style={{ '--index': index } as CSSProperties}>
            {piece}
          </div>
        ))}
      </div>
      <div className="pairing-slots">
        {PHONES.map(({ device, label, color }) => (
          <div key={device} className="pairing-slot" data-connected={device in mobile_list}>
            <figure className="connected">
              <PhoneImage color={color} width={64} />
              <figcaption>{text('dialog/mobile_control_dialog/connected_success', { mobile: label })}</figcaption>
            </figure>
            <figure className="unconnected">
              <PhoneImage color="var(--ink-off)" width={64} />
              <figcaption>{text('dialog/mobile_control_dialog/unconnected')}</figcaption>
            </figure>
          </div>
        ))}
      </div>
    </div>
  );
}
