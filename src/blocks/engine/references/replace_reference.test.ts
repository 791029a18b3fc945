// @vitest-environment page
import { expect, test } from 'vitest';
import { set_up_blocks, speak } from '#blocks/definitions/testing/small_project.ts';
import { en_US } from '#locales/en_US.ts';
import { Plyk, Workspace } from '#plyk';
import { replace_in_history } from './replace_reference.ts';

test('undo brings deleted blocks back without a sound that was deleted after them, also where a value covers it', () => {
  set_up_blocks();
  speak(en_US, 'en');
  const workspace = new Workspace();
  const sound = '<shadow type="get_audios"><field name="sound_id">ding</field></shadow>';
  const word = '<block type="text" id="word"><field name="TEXT">ding</field></block>';
  const xml = `<block type="play_audio_2"><value name="audio">${sound}</value>
    <next><block type="play_audio_2"><value name="audio">${sound}${word}</value></block></next></block>`;
  Plyk.xml.dom_to_block(Plyk.xml.text_to_dom(xml), workspace).dispose();

  replace_in_history(workspace.get_undo_stack(), { old_value: 'ding', new_value: '?', kind: 'audio' });
  workspace.undo();
  workspace.get_block_by_id('word')?.unplug();
  const sounds = workspace.get_all_blocks().filter(({ type }) => type === 'get_audios');
  expect(sounds.map((block) => block.get_field_value('sound_id'))).toEqual(['?', '?']);
  expect(workspace.get_block_by_id('word')?.get_field_value('TEXT')).toBe('ding');
});

test('a choice between sounds that are both deleted is no step to take back', () => {
  set_up_blocks();
  speak(en_US, 'en');
  const workspace = new Workspace();
  const block = workspace.new_block('get_audios');
  const first = block.get_field_value('sound_id');
  for (const sound of ['ding', 'dong']) block.set_field_value('sound_id', sound);

  const stack = workspace.get_undo_stack();
  for (const old_value of ['dong', 'ding']) replace_in_history(stack, { old_value, new_value: '?', kind: 'audio' });
  workspace.undo();
  expect(block.get_field_value('sound_id')).toBe(first);
});
