import './stage_panel.css';
import { useAppSelector } from '#app/store/app_store.ts';
import { register_dom_element } from '#app/utils/dom_elements.ts';
import { TheaterPanel } from '#editor/panels/stage/theater_panel.tsx';
import { class_names } from '#ui_kit/class_names.ts';
import { Overlays } from '#ui_kit/overlays.tsx';
import { MagnifierOverlay } from './magnifier_overlay.tsx';
import { StageFooter } from './stage_footer.tsx';

const register_theatre_area = (element: HTMLElement | null) => {
  if (element) register_dom_element('stage_vertical_bg', element);
};

/** The stage, and under it what starts, stops and changes how it is looked at. */
export function StagePanel() {
  const { show_mask, show_magnifier, set_pallete_color } = useAppSelector((state) => state.theatre_state);
  return (
    <>
      {show_mask && <div className="theatre-mask" />}
      <div className={class_names('theatre-area', show_mask && 'above-mask')} ref={register_theatre_area}>
        <div className="stage-frame">
          <TheaterPanel>
            <Overlays place="stage" />
          </TheaterPanel>
        </div>
        {show_magnifier && <MagnifierOverlay range={41} scale={4} set_pallete_color={set_pallete_color} />}
      </div>
      <StageFooter />
    </>
  );
}
