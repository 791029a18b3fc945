import './editor_blur.css';

/** The parts of the editor, behind whatever lies above them. */
const part_ids = ['tavlon_header', 'tavlon_main_container', 'stage-container'];

/** How many layers above the editor want it blurred. */
let layers = 0;

function change_layers(by: 1 | -1) {
  layers += by;
  for (const id of part_ids) document.getElementById(id)?.classList.toggle('blur', layers > 0);
}

/** Blurs the editor until the matching `unblur_editor`. */
export const blur_editor = () => change_layers(1);

export const unblur_editor = () => change_layers(-1);
