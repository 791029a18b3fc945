/** The guide's images. They hold no words and take the theme's colours, so one set serves every editor. */
import type { CSSProperties, ReactNode } from 'react';
import cheer from '#ui_kit/mascot/velmora_cheer.svg';

/**
 * Counted in the units of the 280 by 120 view box, or from the group's origin inside a translated
 * group.
 */
type Place = { x: number; y: number };

/**
 * Fixed colours for the people, shared by a pointer and the avatar that hangs from it; most other
 * surfaces take CSS variables.
 */
const [CORAL, TEAL, AMBER, VIOLET] = ['#FF7C76', '#3CB4A4', '#FFB54D', '#7A48B5'];
const INK = '#2C1440';

/**
 * The view box fixes the space in which all the images are laid out, whatever size the stylesheet
 * gives them. Screen readers skip the image, as the words stand beside it in the guide.
 */
const Image = ({ children }: { children: ReactNode }) => (
  <svg className="coll-guide-image" viewBox="0 0 280 120" aria-hidden="true">
    {children}
  </svg>
);

/**
 * Placed by its centre, while SVG places an image by its corner, so half the size is taken off: x
 * 66 with size 96 starts at 18.
 */
const Velmora = ({ x, y, size }: Place & { size: number }) => (
  <image href={cheer} x={x - size / 2} y={y - size / 2} width={size} height={size} />
);

/** A smiling avatar, by its centre. */
const Friend = ({ x, y, color, size = 32 }: Place & { color: string; size?: number }) => (
  <g transform={`translate(${x} ${y}) scale(${size / 32})`}>
    <circle r="18" fill="#fff" />
    <circle r="16" fill={color} />
    <ellipse cx="-5.5" cy="-1" rx="2" ry="2.6" fill={INK} />
    <ellipse cx="5.5" cy="-1" rx="2" ry="2.6" fill={INK} />
    <path d="M-4 5.5q4 4 8 0" fill="none" stroke={INK} strokeWidth="1.8" strokeLinecap="round" />
  </g>
);

/** Blocks that lie 24 apart are snapped together. */
const Block = ({ x, y, width, category }: Place & { width: number; category: string }) => (
  <g transform={`translate(${x} ${y})`}>
    <path
      d={`M4 0h8a6 5 0 0 0 12 0H${width - 4}q4 0 4 4v15q0 4-4 4H23.5a5.5 4.5 0 0 1-11 0H4q-4 0-4-4V4q0-4 4-4`}
      fill={`var(--block-${category})`}
    />
    <rect x="10" y="9" width={width - 44} height="5" rx="2.5" fill="#fff" opacity=".6" />
    <rect x={width - 27} y="5.5" width="20" height="12" rx="6" fill="#fff" />
  </g>
);

/**
 * The tip of the arrow is at x, y, and the avatar hangs below it to the right. At size 20 the
 * avatar is scaled by 0.625, so its white rim has a radius of 11.25.
 */
const Pointer = ({ x, y, color }: Place & { color: string }) => (
  <g transform={`translate(${x} ${y})`}>
    <path d="M0 0l4 15 3.5-6.5L14 5z" fill={color} stroke="#fff" strokeWidth="1.5" strokeLinejoin="round" />
    <Friend x={21} y={17} color={color} size={20} />
  </g>
);

/**
 * Here x and y are the top left corner, unlike those of Friend, Velmora and Sign.
 */
const Card = (frame: Place & { width: number; height: number }) => <rect {...frame} rx="8" fill="var(--surface)" />;

/** Stands for a line of text. */
const Line = (line: Place & { width: number }) => <rect {...line} height="5" rx="2.5" fill="var(--ink-off)" />;

/**
 * The id must belong to a symbol that is present in the page. Both color and fill are set, so a
 * symbol that draws with currentColor and one that inherits its fill are tinted alike.
 */
const Sign = ({ id, x, y, size, color }: Place & { id: string; size: number; color: string }) => (
  <use href={id} x={x - size / 2} y={y - size / 2} width={size} height={size} color={color} fill={color} />
);

/**
 * The blocks are written at their final places, y 16, 40 and 64, so they end as one stack. Each
 * pointer shares a group with its block, and the two move as one. The custom properties hand the
 * stylesheet its values for each group; the cast is needed because CSSProperties does not list
 * such names.
 */
export const TogetherImage = () => (
  <Image>
    <g className="hovering">
      <Velmora x={66} y={64} size={96} />
    </g>
    <Block x={128} y={16} width={92} category="events" />
    <g className="brought" style={{ '--from': '44px 14px' } as CSSProperties}>
      <Block x={128} y={40} width={104} category="actions" />
      <Pointer x={224} y={50} color={TEAL} />
    </g>
    <g className="brought" style={{ '--from': '10px 34px', '--wait': '0.6s' } as CSSProperties}>
      <Block x={128} y={64} width={76} category="appearance" />
      <Pointer x={184} y={81} color={AMBER} />
    </g>
  </Image>
);

/**
 * The dotted path comes first, so the figures cover its ends. It lifts the pen from x 112 to 168,
 * across the envelope, and then starts three branches from 168 towards the three friends. Dashes
 * of length 0 with round caps are drawn as dots, 7 apart.
 */
export const InviteImage = () => (
  <Image>
    <path
      d="M88 60h24m56 0c24 0 24-32 52-32m-52 32h64m-64 0c24 0 24 32 52 32"
      fill="none"
      stroke="var(--accent-mark)"
      strokeWidth="2.5"
      strokeDasharray="0 7"
      strokeLinecap="round"
    />
    <Velmora x={52} y={58} size={84} />
    <g className="hovering">
      <rect x="116" y="44" width="52" height="36" rx="6" fill="var(--accent)" />
      <path
        d="M122 51l20 14 20-14"
        fill="none"
        stroke="#fff"
        strokeWidth="3"
        strokeLinecap="round"
        strokeLinejoin="round"
      />
    </g>
    <Friend x={218} y={27} color={CORAL} size={28} />
    <Friend x={246} y={60} color={TEAL} size={28} />
    <Friend x={218} y={93} color={AMBER} size={28} />
  </Image>
);

/**
 * The centres fall at 82, 140 and 198, even about the middle of the image. Each friend is at 0, 0
 * of its group so that the badge can be placed from the same centre, on the avatar's rim.
 */
export const FriendsImage = () => (
  <Image>
    <rect x="40" y="28" width="200" height="64" rx="32" fill="var(--accent)" />
    {[CORAL, TEAL, AMBER].map((color, index) => (
      <g key={color} transform={`translate(${82 + index * 58} 60)`}>
        <Friend x={0} y={0} color={color} size={40} />
        <circle cx="15" cy="15" r="6" fill="var(--success)" stroke="#fff" strokeWidth="2.5" />
      </g>
    ))}
  </Image>
);

/**
 * The sign stands outside the faded group and after it, so it keeps its full strength on top of
 * the mascot. The friend at the card's corner and the pointer that brings the third block have the
 * same colour, to be read as one person.
 */
export const RoadblockImage = () => (
  <Image>
    <Card x={22} y={18} width={76} height={84} />
    <g opacity=".3">
      <Velmora x={60} y={54} size={60} />
    </g>
    <Line x={42} y={89} width={36} />
    <Sign id="#iconteam-icon-roadblock1" x={60} y={56} size={40} color="var(--accent-mark)" />
    <Friend x={96} y={23} color={TEAL} size={24} />
    <Block x={128} y={16} width={92} category="events" />
    <Block x={128} y={40} width={76} category="sound" />
    <g className="brought" style={{ '--from': '20px 20px' } as CSSProperties}>
      <Block x={128} y={64} width={100} category="actions" />
      <Pointer x={216} y={80} color={TEAL} />
    </g>
  </Image>
);

/**
 * The side cards start at 18 and 198 and are 64 wide, which leaves 58 on both sides of the centre
 * line at 140. The small avatars are 12 apart but nearly 16 across, so each one covers the edge of
 * the one before, and the white rims keep them distinct.
 */
export const WorksImage = () => (
  <Image>
    {[18, 198].map((x) => (
      <g key={x} opacity=".7">
        <Card x={x} y={24} width={64} height={72} />
        <rect x={x + 6} y="30" width="52" height="46" rx="4" fill="var(--tint-strong)" />
        <Line x={x + 8} y={84} width={32} />
      </g>
    ))}
    <Card x={96} y={12} width={88} height={96} />
    <rect x="102" y="18" width="76" height="64" rx="4" fill={VIOLET} opacity=".25" />
    <Velmora x={140} y={51} size={58} />
    <Line x={104} y={92} width={28} />
    {[CORAL, TEAL, AMBER].map((color, index) => (
      <Friend key={color} x={146 + index * 12} y={94} color={color} size={14} />
    ))}
    <circle cx="181" cy="17" r="13" fill="var(--accent)" />
    <Sign id="#iconicn_team" x={181} y={17} size={18} color="var(--on-accent)" />
  </Image>
);

/**
 * The friends mirror each other about x 140: 36 with 244, and 74 with 206. Both hearts inherit
 * their fill from the group.
 */
export const PromiseImage = () => (
  <Image>
    <Friend x={36} y={84} color={CORAL} />
    <Friend x={74} y={76} color={TEAL} size={38} />
    <Velmora x={140} y={62} size={96} />
    <Friend x={206} y={76} color={AMBER} size={38} />
    <Friend x={244} y={84} color="#B99BE6" />
    <g className="hovering" fill={CORAL}>
      <path d="M58 44c-16-10-8-22 0-14 8-8 16 4 0 14" />
      <path d="M224 44c-16-10-8-22 0-14 8-8 16 4 0 14" />
    </g>
  </Image>
);
