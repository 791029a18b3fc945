// @vitest-environment page
import { act } from 'react';
import { createRoot } from 'react-dom/client';
import { IntlProvider } from 'react-intl';
import { Provider } from 'react-redux';
import { expect, test, vi } from 'vitest';
import { app_store } from '#app/store/app_store.ts';
import texts from '#locales/en_US/tavlon.json';
import { create_note_field, HardwareMidiKeyboardPanel } from './note_keyboard.tsx';
import { notes } from './notes.ts';

// Vitest lifts this above the imports, so a pressed key calls a mock and needs no audio output.
vi.mock('./play_note.ts');
vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', true);

test.each([
  ['leaves the note that a co-editor has chosen meanwhile', [], 294],
  ['sets the note that was pressed', ['E4'], 330],
])('the piano %s', async (_, keys, frequency) => {
  const options = notes.map((note): [string, string] => [note.name, String(note.frequency)]);
  const field = create_note_field({ type: 'field_hardware_note', name: 'note', options });
  // The editor opens on 262, which is C4. The 294 loaded after rendering plays the co-editor's
  // change: confirming without a press must keep it, while pressing E4 must replace it with 330.
  field.load_value('262');
  field.show_editor();
  const root = createRoot(document.body.appendChild(document.createElement('div')));
  await act(async () =>
    root.render(
      <Provider store={app_store.get_store()}>
        <IntlProvider locale="en" messages={texts}>
          <HardwareMidiKeyboardPanel type="hardware_midi" />
        </IntlProvider>
      </Provider>,
    ),
  );
  field.load_value('294');
  const buttons = [...document.querySelectorAll('button')];
  const names = buttons.map((one) => one.getAttribute('aria-label') ?? one.textContent);
  // Each click has its own act, so that the chosen note is rendered before the confirm button's
  // handler reads it. A name that matches no button gives index -1, and nothing is clicked.
  for (const name of [...keys, texts['hardware/midi/confirm']])
    await act(async () => buttons[names.indexOf(name)]?.click());
  expect(field.get_value()).toBe(String(frequency));
  await act(async () => root.unmount());
});
