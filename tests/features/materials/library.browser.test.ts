import { readFileSync } from 'node:fs';
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { notice, open_page, speak_english } from '../../support/browser.ts';
import { button, editor_is_ready, open_editor, save_to_local } from '../../support/editor.ts';
import { open_signed_in } from '../cloud/cloud_editor.ts';
import { tone_file } from '../sounds/audio_probe.ts';

const library = (page: Page) => page.locator('#material-dialog');
const in_library = (page: Page, name: string) => library(page).getByRole('button', { name, exact: true });
const tile_names = (page: Page) => page.locator('.material-tiles .material-name').allTextContents();

async function open_library(page: Page) {
  await button(page, 'Add sprites').click();
  await button(page, 'Material').click();
  await in_library(page, 'Boy').waitFor();
}

async function upload(
  page: Page,
  name: string,
  buffer = readFileSync('resources/favicon_tv4.png'),
  mimeType = 'image/png',
) {
  const chooser = page.waitForEvent('filechooser');
  await in_library(page, 'Local Upload').click();
  await (await chooser).setFiles({ name, mimeType, buffer });
}

test('what is chosen comes into the project in its order, and into the saved file as data', async () => {
  await using opened = await open_editor();
  const { page } = opened;
  await open_library(page);
  await in_library(page, 'Background').first().click();
  await page.locator('.material-tile-face').first().click();
  await in_library(page, 'Sound').click();
  await in_library(page, 'Coin').click();
  await in_library(page, 'Sprite').click();
  await in_library(page, 'Robot').click();
  await library(page).getByRole('textbox').fill('猫');
  await in_library(page, 'Black cat').click();
  await in_library(page, 'Confirm(4)').click();
  await library(page).waitFor({ state: 'detached' });
  await page.getByText('Black cat').first().waitFor();

  const { theatre, audio } = await save_to_local(page);
  expect(
    Object.values(theatre.actors)
      .map(({ name }) => name)
      .slice(1),
  ).toEqual(['Robot', 'Black cat']);
  expect(Object.values(theatre.scenes)[0]?.styles).toHaveLength(2);
  expect(Object.values(audio)).toMatchObject([{ name: 'Coin', url: expect.stringMatching(/^data:audio/) }]);
  for (const { url } of Object.values(theatre.styles)) expect(url).toMatch(/^data:image/);
  expect(opened.problems).toEqual([]);
});

test('“Random” says when the library gives nothing, and adds the mascot', async () => {
  await using opened = await open_editor();
  const { page, services } = opened;
  services.set_fault('/tavlon/materials/random', { status: 500 });
  await button(page, 'Add sprites').click();
  await button(page, 'Random').click();
  await notice(page, 'default role is added');
  await expect.poll(() => page.locator('#content_entity .entity-name').count()).toBe(3);
});

test('a signed-in user uploads into a new group and collects from the mall', async () => {
  await using opened = await open_signed_in();
  const { page } = opened;
  const in_sub_dialog = page.locator('.material-sub-dialog');
  await open_library(page);
  await in_library(page, 'My Group').click();
  await upload(page, 'broken.png', Buffer.from('no image'));
  await button(page, 'Upload').click();
  await notice(page, 'Please check the upload file');
  // The pressed button was disabled meanwhile, but the keys still reach the dialog.
  await page.keyboard.press('Escape');
  await in_sub_dialog.waitFor({ state: 'detached' });
  await upload(page, 'moth.png');
  await in_sub_dialog.getByRole('textbox').fill('Pets');
  await page.keyboard.press('Enter');
  await in_sub_dialog.locator('[aria-current=true]', { hasText: 'Pets' }).waitFor();
  await button(page, 'Upload').click();
  await notice(page, 'Uploaded to group Pets');
  await upload(page, 'tone.wav', await tone_file(400, 3), 'audio/wav');
  await button(page, 'Upload').click();
  await page.locator('.material-tile', { hasText: 'tone' }).getByText('00:03').waitFor();

  await page.getByRole('tab', { name: 'Material Mall' }).click();
  await page.locator('.material-tile', { hasText: 'Wizard' }).getByRole('button', { name: 'Collect' }).click();
  await in_sub_dialog.getByRole('button', { name: 'Collect' }).click();
  await notice(page, 'Collected into group Pets');
  await page.getByRole('tab', { name: 'My Material' }).click();
  await in_library(page, 'Pets').click();
  await expect.poll(() => tile_names(page)).toEqual(['Wizard', 'tone', 'moth']);
  await in_library(page, 'Confirm(3)').waitFor();
});

test('offline, the desktop lists all sprites, and keeps uploads apart from search results', async () => {
  await using desktop = await open_page('', {
    userAgent: 'Chrome electron_for_tavlon4',
    async prepare(page, services) {
      services.set_fault('/tarsk/online/check', { drop: true });
      page.on('dialog', (question) => question.accept());
      await speak_english(page);
    },
  });
  const { page } = desktop;
  await editor_is_ready(page);
  await open_library(page);
  const scroll_to_end = async () => {
    await page.locator('.material-scroller').evaluate((list) => list.scrollTo(0, list.scrollHeight));
    return (await tile_names(page)).length;
  };
  await expect.poll(scroll_to_end).toBe(282);

  await in_library(page, 'My Uploads').click();
  await upload(page, 'one.png');
  await in_library(page, 'one').waitFor();
  await library(page).getByRole('textbox').fill('CAT');
  await in_library(page, 'Cat').waitFor();
  await upload(page, 'two.wav', await tone_file(400, 1), 'audio/wav');
  await in_library(page, 'two').waitFor();
  await page.reload();
  await editor_is_ready(page);
  await open_library(page);
  await in_library(page, 'My Uploads').click();
  await expect.poll(() => tile_names(page)).toEqual(['two', 'one']);
  expect(desktop.services.received.filter(({ path }) => path.includes('/materials'))).toEqual([]);
});
