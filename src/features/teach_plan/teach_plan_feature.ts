import { dialogs } from '#ui_kit/dialogs/dialogs.ts';

export function install_teach_plan() {
  dialogs.add({ teach_plan: { load: async () => (await import('./teach_plan_dialog.tsx')).TeachPlanDialogComponent } });
}
