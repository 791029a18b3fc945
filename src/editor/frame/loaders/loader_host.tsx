import { useAppSelector } from '#app/store/app_store.ts';
import { ProjectLoaderOverlay } from './project_loader_overlay.tsx';
import { TeachPlanLoaderOverlay } from './teach_plan_loader_overlay.tsx';

const loaders = { loading_project: ProjectLoaderOverlay, teach_plan: TeachPlanLoaderOverlay };

/** Covers the editor while it is busy. */
export function LoaderHost() {
  const type = useAppSelector((state) => state.loader_state.type);
  const Loader = type && loaders[type];
  return Loader ? <Loader /> : null;
}
