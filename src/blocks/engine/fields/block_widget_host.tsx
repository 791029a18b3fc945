import './block_widget_host.css';
import { useAppSelector } from '#app/store/app_store.ts';
import { OnDemand } from '#ui_kit/on_demand.tsx';
import { ColourPalettePopup } from './colour_palette_popup.tsx';
import { BlockDropdownMenu } from './dropdown_menu.tsx';
import { KeyPickerKeyboard } from './key_picker_keyboard.tsx';
import { NumberControllerPopup } from './number_controller_popup.tsx';
import { close_popup } from './popup.ts';

const widgets = {
  dropdown: { ready: BlockDropdownMenu },
  keyboard: { ready: KeyPickerKeyboard },
  preset_lattice: { load: async () => (await import('./lattice/lattice_editors.tsx')).LatticePicker },
  custom_lattice: { load: async () => (await import('./lattice/lattice_editors.tsx')).LatticeSetter },
  note: { load: async () => (await import('./note_selector.tsx')).NoteSelector },
};

/** Where the editor's own pop-ups for the fields of blocks appear. */
export function BlockWidgetHost() {
  const { request } = useAppSelector((state) => state.widget_state);
  return (
    <div id="tavlon_widget">
      {request && <OnDemand source={widgets[request.type]} props={{ request }} on_fail={close_popup} />}
      <ColourPalettePopup />
      <NumberControllerPopup />
    </div>
  );
}
