import { show_start_problem } from '#app/boot_loader.ts';

// The boot page is drawn while the editor's own files are still on their way.
import('./page.ts')
  .then(({ start_page }) => start_page())
  .catch((error) => {
    console.error(error);
    show_start_problem('program');
  });
