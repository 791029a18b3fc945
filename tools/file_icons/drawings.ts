// The colours of the program's icon.
const FUR = '#FF8A45';
const FUR_DEEP = '#F06A22';
const FUR_LIGHT = '#FFA566';
const INK = '#2C1440';
const AMBER = '#FFB54D';
const CREAM = '#FFDFBF';
const CREAM_DEEP = '#FFC18B';
const PURPLE = '#7A48B5';
const PURPLE_DEEP = '#5E3296';

const line = (d: string, colour: string, width: number) =>
  `<path d="${d}" fill="none" stroke="${colour}" stroke-width="${width}" stroke-linecap="round" stroke-linejoin="round"/>`;

/** Her right feather: a stem that bends (in degrees) to its tip, and barbs on both sides. */
function feather(bend: number, is_on_pale: boolean) {
  const [barb, stem] = is_on_pale ? [PURPLE, INK] : [AMBER, CREAM];
  const steps = 14;
  const turn = Math.PI / 180;
  let [x, y] = [18, -32];
  let spine = `M${x} ${y}`;
  let barbs = '';
  for (let step = 1; step <= steps; step++) {
    const part = step / steps;
    const angle = (6 + bend * part ** 1.4) * turn;
    x += (Math.sin(angle) * 44) / steps;
    y -= (Math.cos(angle) * 44) / steps;
    spine += `L${x.toFixed(1)} ${y.toFixed(1)}`;
    if (step < 5 || step === steps) continue;
    // The longest stand in the middle.
    const size = 1.5 + 12 * Math.sin(Math.PI * (0.2 + 0.8 * ((step - 5) / (steps - 5)) ** 0.9)) ** 0.9;
    for (const side of [1, -1]) {
      const out = angle + side * (64 - 30 * part) * turn;
      barbs += `M${x.toFixed(1)} ${y.toFixed(1)}l${(Math.sin(out) * size).toFixed(1)} ${(-Math.cos(out) * size).toFixed(1)}`;
    }
  }
  return line(barbs, barb, 3.4) + line(spine, stem, 3.4);
}

type Face = { x?: number; y: number; scale: number; is_sad?: boolean; is_on_pale?: boolean };

/** Large eyes and nothing small: it still is a face at 16 pixels. */
function velmora({ x = 256, y, scale, is_sad = false, is_on_pale = false }: Face) {
  const right = feather(is_sad ? 110 : 44, is_on_pale);
  const eye = (side: number) =>
    `<ellipse rx="14.4" ry="18" fill="${INK}" transform="translate(${24 * side} 5) rotate(${-8 * side})"/>` +
    `<circle cx="${24 * side - 3.2}" cy="-2.6" r="4" fill="#fff"/>`;
  return `<g transform="translate(${x} ${y}) scale(${scale})">${right}<g transform="scale(-1 1)">${right}</g>
<path d="M0 -43C30 -43 52 -25 53 1C53.5 27 30 42 0 42C-30 42 -53.5 27 -53 1C-52 -25 -30 -43 0 -43Z" fill="${FUR_DEEP}"/>
<path d="M0 -43C30 -43 52 -25 53 1C52 22 30 35 0 35C-30 35 -52 22 -53 1C-52 -25 -30 -43 0 -43Z" fill="${FUR}"/>
<path d="M-15 -37C-17 -47 -9 -52 -4 -47C-3 -56 8 -56 8 -47C13 -51 19 -46 15 -37L0 -30Z" fill="${FUR}"/>
${line('M-34 -21l-4 5M-25 -28l-3 5.5M-15 -32l-2 6', FUR_LIGHT, 3)}${eye(-1)}${eye(1)}
${line(is_sad ? 'M-7 25Q0 18 7 25' : 'M-6 20Q1 26.5 8 19', INK, 3.2)}</g>`;
}

const RUFF =
  'M-40 29C-50 31 -52 41 -44 45C-46 54 -36 59 -29 54C-28 62 -16 64 -12 57C-8 64 8 64 12 57C16 64 28 62 29 54C36 59 46 54 44 45C52 41 50 31 40 29Z';

/** Her head on the ruff. */
const bust = (face: Face) => `<g transform="translate(${face.x ?? 256} ${face.y}) scale(${face.scale})">
<path d="${RUFF}" fill="${CREAM}"/><path d="M-42 37C-26 52 26 52 42 37L36 27L-36 27Z" fill="${CREAM_DEEP}"/></g>${velmora(face)}`;

/** Velmora on a sheet with a folded corner. */
const project = (sheet: string, moon: string, fold: string, is_on_pale: boolean) => `
<clipPath id="sheet"><path d="M116 0H328L448 120V460A52 52 0 0 1 396 512H116A52 52 0 0 1 64 460V52A52 52 0 0 1 116 0Z"/></clipPath>
<g clip-path="url(#sheet)"><path d="M0 0H512V512H0Z" fill="${sheet}"/><circle cx="256" cy="352" r="188" fill="${moon}"/>
<path d="M328 0V76A44 44 0 0 0 372 120H448Z" fill="${fold}"/>${bust({ y: 340, scale: 3.3, is_on_pale })}</g>`;

const BLOCK =
  'M68 352H404A36 36 0 0 1 440 388V390A34 34 0 0 1 440 458V460A36 36 0 0 1 404 496H68A36 36 0 0 1 32 460V458A34 34 0 0 0 32 390V388A36 36 0 0 1 68 352Z';

/** Velmora holds a block: one piece, to be joined to a project. */
const piece = (block: string, shade: string) => `
${velmora({ x: 236, y: 292, scale: 3.5, is_on_pale: true })}
<path d="${BLOCK}" transform="translate(0 16)" fill="${shade}"/><path d="${BLOCK}" fill="${block}"/>
<g fill="${INK}"><ellipse cx="76" cy="356" rx="25" ry="21"/><ellipse cx="396" cy="356" rx="25" ry="21"/></g>`;

/** The program's icon with a sign at its corner. */
const tile = (ground: string, moon: string, is_sad: boolean, colour: string, sign: string) => `
<mask id="tile"><rect width="512" height="512" rx="116" fill="#fff"/><circle cx="390" cy="390" r="132"/></mask>
<g mask="url(#tile)"><path d="M0 0H512V512H0Z" fill="${ground}"/><circle cx="256" cy="322" r="226" fill="${moon}"/>
${bust({ x: 214, y: 276, scale: 3.5, is_sad, is_on_pale: is_sad })}</g>
<circle cx="390" cy="390" r="110" fill="${colour}"/>${line(sign, '#fff', 30)}`;

/** On 512 × 512. Of each kind of file the older form is the paler one. */
export const drawings = {
  tpx4: project(PURPLE_DEEP, PURPLE, '#B794E0', false),
  tpx: project('#CBB3EB', '#DDCCF4', '#9468CC', true),
  tpxp4: piece('#3DB5A5', '#2C9587'),
  tpxp: piece('#A6DBD4', '#7FC6BC'),
  installerIcon: tile(PURPLE_DEEP, PURPLE, false, '#2C9587', 'M390 334V444M342 398L390 446L438 398'),
  uninstallerIcon: tile('#CBB3EB', '#DDCCF4', true, PURPLE, 'M348 348L432 432M432 348L348 432'),
};
