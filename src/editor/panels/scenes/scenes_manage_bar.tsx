import './scenes_manage_bar.css';

/** The scenes of the project, above the stage. */
export function ScenesManageBar() {
  return <div className="scenes-bar" />;
}
