import { copy_text } from '#ui_kit/notices/copy_text.ts';

export const copy_link = (link: string) => copy_text(link, 'qrcode_share/copy_success');
