import { show_error_toast } from '#ui_kit/notices/show_error_toast.ts';
import { note_addition } from '../additions.ts';
import { open_project_signal } from '../project_info.ts';

/**
 * Ends a command that adds images to the project. Where others work on the same project they are uploaded first, and
 * without the network nothing is added.
 */
export async function add_or_tell(addition: Promise<unknown>) {
  const project = open_project_signal();
  try {
    await note_addition(addition);
  } catch (error) {
    console.error('The project has not been changed', error);
    // Whoever has opened another project has left it behind.
    if (!project.aborted) show_error_toast('bad_network_notice');
  }
}
