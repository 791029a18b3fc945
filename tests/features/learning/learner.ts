import type { Page } from 'playwright-core';
import { expect } from 'vitest';
import { button } from '../../support/editor.ts';

export const player = (page: Page) => page.locator('.floating-player');
const work_name = (page: Page) => page.locator('#tavlon_header input');

export const expect_work = (page: Page, name: string) => expect.poll(() => work_name(page).inputValue()).toBe(name);

export async function edit_work(page: Page) {
  await page.getByRole('textbox', { name: 'x', exact: true }).fill('77');
  await page.keyboard.press('Enter');
}

export async function choose_in_help(page: Page, entry: string) {
  await button(page, 'Help').click();
  await page.getByRole('menuitem', { name: 'Help' }).hover();
  await page.getByRole('menuitem', { name: entry }).click();
}
