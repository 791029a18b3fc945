import { RowButton } from '#ui_kit/lists/row_button.tsx';
import { useText } from '#ui_kit/use_text.ts';

type DeleteButtonProps = { name: string; data_report: string; remove: () => void };

/** Deletes the item of that name. */
export function DeleteButton({ name, data_report, remove }: DeleteButtonProps) {
  const text = useText();
  return (
    <RowButton
      icon="#iconicon-delete"
      label={`${text('sprites/delete/delete')}: ${name}`}
      class_name="optional"
      data_report={data_report}
      on_click={remove}
    />
  );
}
