import type { MobileList } from '#phone_protocol';
import { useText } from '#ui_kit/use_text.ts';
import { PHONES, PhonePicture } from '../phones.tsx';

const Dots = () => <span className="pairing-dots" />;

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

/** A card for each player; until the first has come, the way from the computer to the phone. */
export function PairingStatus({ mobile_list, is_broken }: { mobile_list: MobileList; is_broken: boolean }) {
  const text = useText();
  if (Object.keys(mobile_list).length === 0) {
    return (
      <div className="pairing-status">
        <Computer />
        <Dots />
        <Signal is_broken={is_broken} />
        <Dots />
        <PhonePicture color="var(--ink-soft)" width={64} />
      </div>
    );
  }
  return (
    <div className="pairing-status">
      {PHONES.map(({ device, label, color }) => (
        // The key lets a card appear again when its phone comes or goes.
        <figure key={device + mobile_list[device]} data-connected={device in mobile_list}>
          <PhonePicture color={device in mobile_list ? color : 'var(--ink-off)'} width={64} />
          <figcaption>
            {device in mobile_list
              ? text('dialog/mobile_control_dialog/connected_success', { mobile: label })
              : text('dialog/mobile_control_dialog/unconnected')}
          </figcaption>
        </figure>
      ))}
    </div>
  );
}
