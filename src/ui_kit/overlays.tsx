import { type ComponentType, Suspense } from 'react';
import { create_registry } from '#app/registry.ts';
import { type RootState, useAppSelector } from '#app/store/app_store.ts';
import { type ComponentSource, component_of, forget_component } from './component_source.ts';
import { ErrorBoundary } from './error_boundary.tsx';
import { show_error_toast } from './notices/show_error_toast.ts';

/**
 * `page`: over the editor, under its dialogs. `stage`: in the stage's panel. `workspace`: over the blocks. `side`: a
 * column right of the blocks. `header`: before the project's name.
 */
type OverlayPlace = 'page' | 'stage' | 'workspace' | 'side' | 'header';

type Overlay = ComponentSource<object> & {
  place: OverlayPlace;
  /** Without it the overlay is always mounted. */
  is_shown?(state: RootState): boolean;
  /** Shown while the overlay's chunk loads. */
  Fallback?: ComponentType;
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
  if (!is_shown) return null;
  const Component = component_of(overlay);
  const give_up = () => {
    forget_component(overlay);
    show_error_toast('bad_network_notice');
    overlay.close?.();
  };
  return (
    <ErrorBoundary on_error={give_up}>
      <Suspense fallback={overlay.Fallback && <overlay.Fallback />}>
        <Component />
      </Suspense>
    </ErrorBoundary>
  );
}
