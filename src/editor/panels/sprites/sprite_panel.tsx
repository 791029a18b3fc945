import './sprite_panel.css';

/** The actors of the scene on the stage, and the scene itself. */
export function SpritePanel() {
  return <div className="sprite-panel" />;
}
