import './block_widget_host.css';
import { Suspense } from 'react';
import { useAppSelector } from '#app/store/app_store.ts';
import { lazy_part } from '#app/utils/lazy_part.ts';
import { ColourPalettePopup } from './colour_palette_popup.tsx';
import { BlockDropdownMenu } from './dropdown_menu.tsx';
import { KeyPickerKeyboard } from './key_picker_keyboard.tsx';
import { NumberControllerPopup } from './number_controller_popup.tsx';

const widgets = {
  dropdown: BlockDropdownMenu,
  keyboard: KeyPickerKeyboard,
  preset_lattice: lazy_part(async () => (await import('./lattice/lattice_editors.tsx')).LatticePicker),
  custom_lattice: lazy_part(async () => (await import('./lattice/lattice_editors.tsx')).LatticeSetter),
  note: lazy_part(async () => (await import('./note_selector.tsx')).NoteSelector),
};

/** Where the editor's own pop-ups for the fields of blocks appear. */
export function BlockWidgetHost() {
  const { request } = useAppSelector((state) => state.widget_state);
  const Widget = request && widgets[request.type];
  return (
    <div id="tavlon_widget">
      <Suspense>{Widget && <Widget request={request} />}</Suspense>
      <ColourPalettePopup />
      <NumberControllerPopup />
    </div>
  );
}
