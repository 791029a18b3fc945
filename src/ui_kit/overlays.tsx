import { create_registry } from '#app/registry.ts';
import { type RootState, useAppSelector } from '#app/store/app_store.ts';
import type { ComponentSource } from './component_source.ts';
import { OnDemand } from './on_demand.tsx';

/**
 * `page`: over the editor, under its dialogs. `stage`: in the stage's panel. `workspace`: over the blocks. `side`: a
 * column right of the blocks. `header`: before the project's name.
 */
type OverlayPlace = 'page' | 'stage' | 'workspace' | 'side' | 'header';

type Overlay = ComponentSource<object> & {
  place: OverlayPlace;
  /** Without it the overlay is always mounted. */
  is_shown?(state: RootState): boolean;
  /** The keys of the blocks rest while it is shown. */
  covers_blocks?: boolean;
  /** Makes `is_shown` false: when the overlay's chunk fails to load, and before the program quits. */
  close?(): void;
};

/** What features draw over the editor. Later ones lie above earlier ones. */
export const overlays = create_registry<Overlay>('overlay');

export function Overlays({ place }: { place: OverlayPlace }) {
  return [...overlays.entries].map(([id, one]) => one.place === place && <OverlaySlot key={id} overlay={one} />);
}

function OverlaySlot({ overlay }: { overlay: Overlay }) {
  const is_shown = useAppSelector((state) => overlay.is_shown?.(state) ?? true);
  return is_shown && <OnDemand source={overlay} props={{}} on_fail={overlay.close} is_modal={overlay.covers_blocks} />;
}
