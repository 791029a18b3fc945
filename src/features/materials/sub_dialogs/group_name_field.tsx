import { useState } from 'react';
import { IntlInput, type IntlInputProps } from '#ui_kit/inputs/intl_input.tsx';
import { useText } from '#ui_kit/use_text.ts';
import type { NameError } from '../group_names.ts';
import { GROUP_NAME_MAX_LENGTH } from '../material_library.ts';

export function useGroupName(initial = '') {
  const [typed, set_typed] = useState(initial);
  const [error, set_error] = useState<NameError>();
  return { typed, set_typed, error, set_error };
}

/** A field for a group's name, with the line that says why it was refused. */
export function GroupNameField({ name, ...input }: IntlInputProps & { name: ReturnType<typeof useGroupName> }) {
  const text = useText();
  return (
    <>
      <IntlInput
        {...input}
        value={name.typed}
        max_length={GROUP_NAME_MAX_LENGTH}
        is_error={Boolean(name.error)}
        on_change={({ currentTarget }) => {
          name.set_typed(currentTarget.value);
          name.set_error(undefined);
        }}
        on_blur={() => name.set_error(undefined)}
      />
      <p className="material-name-error" role="alert">
        {name.error && text(`material_dialog/dialog/${name.error}`)}
      </p>
    </>
  );
}
