import type { Page } from 'playwright-core';
import { open_category } from '../../support/editor.ts';

export const lab_of = (page: Page) => page.locator('.ai-lab');
export const lab_button = (page: Page, name: string) => lab_of(page).getByRole('button', { name, exact: true });
export const choose_entry = (page: Page, name: string) =>
  page.locator('.context-menu-frame').getByText(name, { exact: true }).click();
export const answer = (page: Page, name: string) =>
  page.locator('.confirm-dialog').getByRole('button', { name, exact: true }).click();
export const figure = (page: Page, name: 'epoch' | 'accuracy') => page.locator(`[data-figure=${name}] dd`);

const show_lab_category = (page: Page) => open_category(page, /AI/);

export async function open_new_model(page: Page) {
  await show_lab_category(page);
  await page.getByRole('button', { name: 'New Model' }).first().click();
}

export async function choose_file(page: Page, file: string | { name: string; mimeType: string; buffer: Buffer }) {
  const chooser = page.waitForEvent('filechooser');
  await lab_button(page, 'Local Import').click();
  await (await chooser).setFiles(file);
}

/** On the import page: takes the first columns as features, and the one after them as the class. */
async function import_columns(page: Page, feature_count: number) {
  for (const role of [...Array<string>(feature_count).fill('Feature'), 'Classification']) {
    await lab_button(page, 'Unselected').first().click();
    await choose_entry(page, role);
  }
  await lab_button(page, 'Confirm').click();
  await answer(page, 'Confirm');
}

export async function import_data_set(page: Page, name: string, feature_count: number) {
  await lab_button(page, 'Data Set').click();
  await lab_of(page).getByText(name, { exact: true }).click();
  await import_columns(page, feature_count);
}

export async function edit_model(page: Page) {
  await show_lab_category(page);
  await page.locator('.ai_lab_model_button').first().click();
}

export const cell = (page: Page, name: string) => lab_of(page).getByRole('textbox', { name, exact: true });
