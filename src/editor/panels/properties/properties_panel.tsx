import './properties_panel.css';

/** The properties of the selected actor or scene, under the stage. */
export function PropertiesPanel() {
  return <div id="property_panel" />;
}
