import type { WorkspaceSvg } from './workspace_svg.ts';

/** In px of the page. */
type Finger = { x: number; y: number };

/** Two fingers on the workspace: what lies between them grows and shrinks, and goes along with them. */
export function listen_to_pinches(workspace: WorkspaceSvg) {
  const { injection_div, svg_root, gesture } = workspace;
  const fingers = new Map<number, Finger>();

  svg_root.addEventListener(
    'pointerdown',
    (event) => {
      if (event.pointerType !== 'touch') return;
      // The first finger may have been lifted elsewhere.
      if (event.isPrimary) fingers.clear();
      if (fingers.size < 2) fingers.set(event.pointerId, { x: event.clientX, y: event.clientY });
      // While one finger carries a block, the others mean nothing.
      if (fingers.size < 2 || gesture.target_block) return;
      event.stopPropagation();
      gesture.cancel();
      // What the fingers touched may leave the page when it scrolls out of view.
      for (const id of fingers.keys()) svg_root.setPointerCapture(id);
    },
    { capture: true },
  );

  // It hears fingers that drag, too.
  injection_div.addEventListener('pointermove', (event) => {
    const finger = fingers.get(event.pointerId);
    if (!finger) return;
    const before = measure(fingers);
    finger.x = event.clientX;
    finger.y = event.clientY;
    const after = measure(fingers);
    if (!before || !after || gesture.target_block) return;
    const { x, y } = workspace.scroll_xy;
    workspace.scroll_within_content(x + after.x - before.x, y + after.y - before.y);
    workspace.set_scale(
      (workspace.get_scale() * after.distance) / before.distance,
      workspace.to_view(after.x, after.y),
    );
  });

  for (const end of ['pointerup', 'pointercancel'] as const) {
    injection_div.addEventListener(end, ({ pointerId }) => fingers.delete(pointerId));
  }
}

/** The middle between two fingers, and how far they are apart. */
function measure(fingers: Map<number, Finger>) {
  const [one, other] = [...fingers.values()];
  if (!one || !other) return undefined;
  const distance = Math.max(1, Math.hypot(one.x - other.x, one.y - other.y));
  return { distance, x: (one.x + other.x) / 2, y: (one.y + other.y) / 2 };
}
