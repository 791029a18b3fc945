import { Suspense } from 'react';
import { type ComponentSource, forget_component, useComponent } from './component_source.ts';
import { ErrorBoundary } from './error_boundary.tsx';
import { show_error_toast } from './notices/show_error_toast.ts';
import { LoadingCover } from './progress/loading_cover.tsx';

type OnDemandProps<P> = {
  source: ComponentSource<P>;
  props: P;
  /** The chunk could not be loaded. Once this is unmounted, showing it again fetches the chunk again. */
  on_fail?: () => void;
  /** It covers the page, and so does the wait for it, which the user can end: then `on_fail` is called, too. */
  is_modal?: boolean;
};

/** Draws a component once its chunk has come. A lost connection costs a notice, not the editor. */
export function OnDemand<P extends object>({ source, props, on_fail, is_modal }: OnDemandProps<P>) {
  const Component = useComponent(source);
  const give_up = () => {
    forget_component(source);
    on_fail?.();
  };
  const fail = () => {
    show_error_toast('bad_network_notice');
    give_up();
  };
  return (
    <ErrorBoundary on_error={fail}>
      <Suspense fallback={is_modal && <LoadingCover on_cancel={give_up} />}>
        <Component {...props} />
      </Suspense>
    </ErrorBoundary>
  );
}
