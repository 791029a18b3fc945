import './stage_panel.css';
import { register_dom_element } from '#app/utils/dom_elements.ts';
import { TheaterPanel } from '#stage/panel/theater_panel.tsx';

const register_theatre_area = (element: HTMLElement | null) => {
  if (element) register_dom_element('stage_vertical_bg', element);
};

/** The stage, and under it what starts, stops and changes how it is looked at. */
export function StagePanel() {
  return (
    <>
      <div className="theatre-area" ref={register_theatre_area}>
        <TheaterPanel />
      </div>
      <div className="stage-footer" />
    </>
  );
}
