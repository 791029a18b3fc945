import { dialogs } from '#ui_kit/dialogs/dialogs.ts';

const load = () => import('./promotion_dialogs.tsx');

export function install_promotion() {
  dialogs.add({
    orlin_promotion: { load: async () => (await load()).OrlinPromotionDialogComponent },
    qq_group_promotion: { load: async () => (await load()).QqGroupPromotionDialogComponent },
  });
}
