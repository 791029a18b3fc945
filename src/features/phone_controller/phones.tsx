import { EMobile } from '#phone_protocol';

export const PHONES = [
  { device: EMobile.MOBILE1, label: '1P', color: '#6388F1' },
  { device: EMobile.MOBILE2, label: '2P', color: '#FF7C76' },
];

/** A phone on its side that shows a gamepad. */
export const PhoneImage = ({ color, width }: { color: string; width: number }) => (
  <svg viewBox="0 0 64 36" width={width} aria-hidden="true">
    <rect width="64" height="36" rx="7" fill={color} />
    <rect x="5" y="3" width="54" height="30" rx="4" fill="#fff" />
    <g fill={color}>
      <circle cx="19" cy="18" r="9" opacity=".25" />
      <circle cx="19" cy="18" r="4.5" />
      <circle cx="45" cy="11.5" r="3" />
      <circle cx="45" cy="24.5" r="3" />
      <circle cx="38.5" cy="18" r="3" />
      <circle cx="51.5" cy="18" r="3" />
    </g>
  </svg>
);
