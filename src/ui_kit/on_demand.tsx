import { type ReactNode, Suspense } from 'react';
import { type ComponentSource, forget_component, useComponent } from './component_source.ts';
import { ErrorBoundary } from './error_boundary.tsx';
import { show_error_toast } from './notices/show_error_toast.ts';

type OnDemandProps<P> = {
  source: ComponentSource<P>;
  props: P;
  /** Shown while the chunk loads. */
  fallback?: ReactNode;
  /** The chunk could not be loaded. Once this is unmounted, showing it again fetches the chunk again. */
  on_fail?: () => void;
};

/** Draws a component once its chunk has come. A lost connection costs a notice, not the editor. */
export function OnDemand<P extends object>({ source, props, fallback, on_fail }: OnDemandProps<P>) {
  const Component = useComponent(source);
  const give_up = () => {
    forget_component(source);
    show_error_toast('bad_network_notice');
    on_fail?.();
  };
  return (
    <ErrorBoundary on_error={give_up}>
      <Suspense fallback={fallback}>
        <Component {...props} />
      </Suspense>
    </ErrorBoundary>
  );
}
