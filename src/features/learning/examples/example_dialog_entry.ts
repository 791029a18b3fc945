export type ExampleDialogEntry = 'file-new' | 'file-open';

let entry: ExampleDialogEntry = 'file-new';

/** The menu entry that opens the dialog chooses its first tab. */
export function set_example_dialog_entry(chosen: ExampleDialogEntry) {
  entry = chosen;
}

export const get_example_dialog_entry = () => entry;

/** As usage reports call it. */
export const entry_report_name = () => (entry === 'file-new' ? '新建' : '打开');
