import { useCallback, useEffect, useState } from 'react';
import { report_material_button_click } from '#app/reports/analytics.ts';
import { Icon } from '#ui_kit/icons/icon.tsx';
import { fetch_material_groups } from '../api/group_api.ts';
import type { NameError } from '../group_names.ts';
import type { MaterialGroup } from '../material_library.ts';
import { useSession } from '../view/session_context.ts';
import { GroupNameField, useGroupName } from './group_name_field.tsx';

type GroupPickerProps = {
  /** For the usage reports. */
  scene: string;
  chosen?: MaterialGroup;
  on_choose: (group: MaterialGroup | undefined) => void;
};

/** The user's groups, with a field for a new one. The one that changed last comes first, and is chosen at first. */
export function GroupPicker({ scene, chosen, on_choose }: GroupPickerProps) {
  const { group_controller } = useSession();
  const [groups, set_groups] = useState<MaterialGroup[]>([]);
  const name = useGroupName();

  const update_groups = useCallback(async () => {
    // The stand-in for a list that could not be fetched can take nothing.
    const updated = (await fetch_material_groups('UPDATED')).filter(({ id }) => id !== '0');
    set_groups(updated);
    on_choose(updated[0]);
  }, [on_choose]);
  useEffect(() => void update_groups(), [update_groups]);

  const create = async () => {
    report_material_button_click('创建分组', scene);
    const on_result = (refusal?: NameError) => {
      name.set_error(refusal);
      if (!refusal) name.set_typed('');
    };
    if (await group_controller.create(name.typed, on_result)) await update_groups();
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
      <GroupNameField
        name={name}
        placeholder="material_dialog/dialog/create_group"
        icons_prefix={[{ img: '#iconicon_add', size: 14 }]}
        on_enter_down={create}
      />
    </>
  );
}
