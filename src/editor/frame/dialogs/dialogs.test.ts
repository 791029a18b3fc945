import { beforeAll, beforeEach, expect, test } from 'vitest';
import type { Action } from '#app/store/actions.ts';
import { app_store } from '#app/store/app_store.ts';
import { close_dialog, set_dialog_props, show_dialog } from '#app/store/dialog_state.ts';
import { action_set_full_screen } from '#document/theatre/theatre_actions.ts';
import { install_ai } from '#features/ai/ai_feature.ts';
import { action_ai_lab_close, action_ai_lab_open } from '#features/ai/ai_lab_state.ts';
import { action_set_midi_painter_state, MidiPainterState } from '#features/midi/midi_state.ts';
import { install_midi_painter } from '#features/midi_painter/midi_painter_feature.ts';
import { install_painter } from '#features/painter/painter_feature.ts';
import { action_set_painter_color_state, action_set_painter_state } from '#features/painter/painter_state.ts';
import { close_all_dialogs } from '#ui_kit/dialogs/close_all_dialogs.ts';
import { can_edit_blocks } from '../workspace/can_edit_blocks.ts';

const { dispatch, get_state } = app_store;
const show = (dialog_type: string) => show_dialog({ dialog_type });
const close = (dialog_type: string) => close_dialog({ dialog_type });
const open_types = () => {
  const { display, all_show_dialog } = get_state().dialog_state;
  expect(all_show_dialog.every((type) => display[type])).toBe(true);
  return all_show_dialog;
};

beforeAll(() => {
  install_painter();
  install_midi_painter();
  install_ai();
});
beforeEach(close_all_dialogs);

test('a dialog that was shown twice is closed at once, and others stay', () => {
  for (const action of [show('b'), show('a'), show('b')]) dispatch(action);
  expect(open_types()).toEqual(['b', 'a']);
  dispatch(close('b'));
  expect(open_types()).toEqual(['a']);
});

test('a setting without a value is cleared, and the others stay', () => {
  dispatch(set_dialog_props({ confirm_dialog_setting: { tip: 'sure?' }, common_input_dialog_setting: {} }));
  dispatch(set_dialog_props({ common_input_dialog_setting: undefined }));
  expect(get_state().dialog_state.setting).toEqual({ confirm_dialog_setting: { tip: 'sure?' } });
});

test('closing everything closes the painters too, and keeps their colours', () => {
  dispatch(action_set_painter_color_state(['#123456']));
  dispatch(action_set_painter_state({ visible: true, current_entity: 'actor' }));
  dispatch(action_set_midi_painter_state(MidiPainterState.NEW));
  dispatch(show('about'));
  close_all_dialogs();
  expect(open_types()).toEqual([]);
  expect(get_state().painter_state).toMatchObject({ visible: false, current_entity: '', color: ['#123456'] });
  expect(get_state().midi_state.show_midi_painter).toBe('close');
});

test('the keys of the blocks work while nothing lies above them', () => {
  const steps: [Action, boolean][] = [
    [show('confirm'), false],
    [show('about'), false],
    [close('about'), false],
    [action_set_painter_state({ visible: true }), false],
    [close('confirm'), false],
    [action_set_painter_state({ visible: false }), true],
    [action_set_midi_painter_state(MidiPainterState.EDIT), false],
    [action_set_midi_painter_state(MidiPainterState.CLOSE), true],
    [action_set_full_screen({ full_screen: true }), false],
    [action_set_full_screen({ full_screen: false }), true],
    [action_ai_lab_open(undefined), false],
    [action_ai_lab_close(), true],
  ];
  for (const [action, are_on] of steps) {
    dispatch(action);
    expect(can_edit_blocks(get_state()), JSON.stringify(action)).toBe(are_on);
  }
});
