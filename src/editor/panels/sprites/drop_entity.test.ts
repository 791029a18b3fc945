import { expect, test } from 'vitest';
import { project_doc_ops } from '#document/edit/project_doc_ops.ts';
import { new_actor_record, new_group_record } from '#document/entities/new_records.ts';
import { open_document } from '#document/open_document.ts';
import { MASCOT_GROUP, open_project, SCENE } from '#document/testing/open_project.ts';
import { TuitionMode } from '#features/teaching_modes/switch_mode_dialog_states.ts';
import { drop_actor, get_rows, move_group } from './drop_entity.ts';
import { get_shown_groups } from './shown_groups.ts';

const theatre = () => open_document().theatre;

/**
 * Builds the scene "a G[b c] d F(e) E[]": actors in the order of the list, groups with capitals, a folded one in round
 * brackets. What a class does not see has a "-" before it.
 */
function build(scene: string) {
  open_project();
  project_doc_ops.group.remove_group(MASCOT_GROUP, SCENE, 0);
  for (const [i, part] of (scene.match(/-?\w(\[.*?\]|\(.*?\))?/g) ?? []).entries()) {
    const [visible, name = ''] = [!part.startsWith('-'), part.replace('-', '').charAt(0)];
    const is_group = /[A-Z]/.test(name);
    const members = is_group ? (part.slice(part.search(/[[(]/)).match(/-?\w/g) ?? []) : [part];
    for (const member of members) {
      const id = member.replace('-', '');
      const actor = new_actor_record({ name: id, actors_styles: [], scene: SCENE });
      project_doc_ops.actor.add_actors_by_copy([{ ...actor, id, editable_in_tuition_mode: id === member }]);
    }
    const group = { ...new_group_record(SCENE, is_group), id: is_group ? name : `only ${name}`, name, visible };
    const actors = members.map((member) => member.replace('-', ''));
    project_doc_ops.group.add_group({ ...group, is_fold: part.includes('('), actors }, SCENE, i);
  }
}

/** The scene as it would be written for `build`, without what is hidden. */
const write = () =>
  (theatre().scenes[SCENE]?.group_order ?? [])
    .map((id) => {
      const { is_group, is_fold, name, actors } = theatre().groups[id] ?? new_group_record();
      return is_group ? name + (is_fold ? `(${actors.join(' ')})` : `[${actors.join(' ')}]`) : actors.join('+');
    })
    .join(' ');

const shown_groups = (mode: TuitionMode = TuitionMode.DEFAULT) =>
  get_shown_groups(theatre().scenes[SCENE]?.group_order ?? [], theatre(), mode);

/** Drops an actor above the row of another actor or group ("" is below the last one), over a group or its tab. */
function drop(actor_id: string, above: string, over = '', mode?: TuitionMode) {
  const shown = shown_groups(mode);
  const row = get_rows(shown).find((one) => (one.actor_id ?? one.group_id) === above);
  drop_actor(SCENE, { actor_id, shown, row, group_id: over.charAt(0), is_on_tab: over.endsWith(' tab') });
}

test.each([
  ['into a group, before another actor', 'a G[b c]', 'a', 'c', 'G', 'G[b a c]'],
  ['into a group, below its last actor', 'a G[b c] d', 'a', 'd', 'G', 'G[b c a] d'],
  ['on the tab of a folded group', 'a F(b) c', 'c', 'F', 'F tab', 'a F[c b]'],
  ['into an empty group', 'a E[]', 'a', 'E', 'E', 'E[a]'],
  ['down inside its own group', 'G[a b c d]', 'a', 'd', 'G', 'G[b c a d]'],
  ['to the end of its own group', 'G[a b c] d', 'a', 'd', 'G', 'G[b c a] d'],
  ['at its own place', 'a G[b c] d', 'b', 'b', 'G', 'a G[b c] d'],
  ['above its group as its only actor', 'a G[b] c', 'b', 'b', '', 'a b G[] c'],
  ['out of its group, above another actor', 'a G[b c]', 'c', 'a', '', 'c a G[b]'],
  ['out of its group, below everything', 'G[a b] c', 'a', '', '', 'G[b] c a'],
  ['alone, above a group', 'a G[b] c', 'c', 'b', '', 'a c G[b]'],
  ['alone, below everything', 'a b c', 'a', '', '', 'b c a'],
  ['alone, at its own place', 'a b c', 'b', 'b', '', 'a b c'],
])('an actor is dropped %s', (_, scene, actor, above, over, expected) => {
  build(scene);
  drop(actor, above, over);
  expect(write()).toBe(expected);
});

test.each([
  ['a', '', '', '-x b a -y'],
  ['b', 'a', '', 'b a -x -y'],
])('in a class, groups that are hidden keep their neighbours when %s is moved', (actor, above, over, expected) => {
  build('a -x b -y');
  drop(actor, above, over, TuitionMode.STUDENT);
  expect(write()).toBe(expected.replaceAll('-', ''));
});

test('a group is moved before another one, and below the last one', () => {
  build('a G[b] c');
  const groups = shown_groups().map(({ group }) => group.id);
  move_group(SCENE, 'G', 'only a', groups);
  expect(write()).toBe('G[b] a c');
  move_group(SCENE, 'G', undefined, groups);
  expect(write()).toBe('a c G[b]');
});
