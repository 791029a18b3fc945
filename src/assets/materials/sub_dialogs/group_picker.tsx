/*
 * Lets the user choose a material group or create one, and shows why a name was refused. The list,
 * the typed name and the error live here, while the chosen group belongs to the parent and changes
 * only through on_choose. Loading the list and creating a group both end in the same reload, which
 * also sets the choice.
 */
import { useCallback, useEffect, useState } from 'react';
import { report_material_button_click } from '#app/reports/analytics.ts';
import { Icon } from '#ui_kit/icons/icon.tsx';
import { IntlInput } from '#ui_kit/inputs/intl_input.tsx';
import { useText } from '#ui_kit/use_text.ts';
import { fetch_material_groups } from '../api/group_api.ts';
import type { NameError } from '../group_names.ts';
import { GROUP_NAME_MAX_LENGTH, type MaterialGroup } from '../material_library.ts';
import { useSession } from '../view/session_context.ts';

/**
 * The paragraph is rendered even without an error, so that the alert region already exists when a
 * text appears in it.
 */
export function NameErrorLine({ error }: { error?: NameError }) {
  const text = useText();
  return (
    <p className="material-name-error" role="alert">
      {error && text(`material_dialog/dialog/${error}`)}
    </p>
  );
}

type GroupPickerProps = {
  /** For the usage reports. */
  scene: string;
  chosen?: MaterialGroup;
  /**
   * Must keep its identity between renders: a new function makes a new update_groups, whose effect
   * fetches the list again and resets the choice.
   */
  on_choose: (group: MaterialGroup | undefined) => void;
};

/** The user's groups, with a field for a new one. The one that changed last comes first, and is chosen at first. */
export function GroupPicker({ scene, chosen, on_choose }: GroupPickerProps) {
  const { group_controller } = useSession();
  const [groups, set_groups] = useState<MaterialGroup[]>([]);
  const [typed, set_typed] = useState('');
  const [error, set_error] = useState<NameError>();

  const update_groups = useCallback(async () => {
    // The stand-in for a list that could not be fetched can take nothing.
    const updated = (await fetch_material_groups('UPDATED')).filter(({ id }) => id !== '0');
    set_groups(updated);
    // With no groups left this passes undefined, which clears the parent's choice.
    on_choose(updated[0]);
  }, [on_choose]);
  useEffect(() => void update_groups(), [update_groups]);

  const create = async () => {
    report_material_button_click('创建分组', scene);
    // Called with a refusal, it keeps the typed name for correction; called without one, it
    // empties the field.
    const on_result = (refusal?: NameError) => {
      set_error(refusal);
      if (!refusal) set_typed('');
    };
    // A falsy result skips the reload, so the list and the choice stay as they were.
    if (await group_controller.create(typed, on_result)) await update_groups();
  };
  return (
    <>
      <div className="material-group-picker">
        {groups.map((group) => (
          <button
            key={group.id}
            type="button"
            className="material-sidebar-entry"
            aria-current={group.id === chosen?.id}
            onClick={() => {
              report_material_button_click('选择分组', scene);
              on_choose(group);
            }}
          >
            <Icon id="#iconicn_sucai_act" size={18} />
            <span>{group.name}</span>
            {group.id === chosen?.id && <Icon id="#iconbaise1" size={14} />}
          </button>
        ))}
      </div>
      <IntlInput
        value={typed}
        placeholder="material_dialog/dialog/create_group"
        icons_prefix={[{ img: '#iconicon_add', size: 14 }]}
        max_length={GROUP_NAME_MAX_LENGTH}
        is_error={Boolean(error)}
        on_change={({ currentTarget }) => {
          set_typed(currentTarget.value);
          // The error belongs to the name that was refused, so it goes with the first edit.
          set_error(undefined);
        }}
        on_blur={() => set_error(undefined)}
        on_enter_down={create}
      />
      <NameErrorLine error={error} />
    </>
  );
}
