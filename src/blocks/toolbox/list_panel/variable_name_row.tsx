import './add_variable_dialog.css';
import { to_usual_width } from '#app/utils/texts.ts';
import { error_map } from '#document/naming/variable_name_rules.ts';
import { IntlInput } from '#ui_kit/ui_kit_index.ts';
import { useText } from '#ui_kit/use_text.ts';

type VariableNameRowProps = {
  name: string;
  /** Message id of what is wrong with the name; empty when it can be used. */
  error: string;
  placeholder: string;
  data_report_on_blur?: string;
  on_type: (name: string) => void;
};

/** Where a dialog that makes a variable or a list asks for its name. */
export function VariableNameRow({ name, error, placeholder, data_report_on_blur, on_type }: VariableNameRowProps) {
  const text = useText();
  const has_space = error === error_map.name_invalid && /\s/.test(name);
  return (
    <>
      <div className="dialog-row">
        <span>{text('dialog/add_variable_dialog/name')}</span>
        <IntlInput
          autofocus
          width="100%"
          placeholder={placeholder}
          value={name}
          is_error={Boolean(error)}
          data_report_on_blur={data_report_on_blur}
          on_change={({ currentTarget }) => on_type(to_usual_width(currentTarget.value))}
          // The next Enter answers the dialog.
          on_enter_down={({ currentTarget }) => name !== '' && !error && currentTarget.blur()}
        />
      </div>
      <p className="dialog-error" role="alert">
        {text(has_space ? 'dialog/add_variable_dialog/variable_name_space' : error)}
      </p>
    </>
  );
}
