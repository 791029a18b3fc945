import { expect, test } from 'vitest';
import { is_signed_in } from '../features/cloud/cloud_editor.ts';
import { notice, open_page, speak_english } from '../support/browser.ts';
import { button, open_category } from '../support/editor.ts';

/** As browsers do to a page that came over plain HTTP from another computer. */
function take_privileges() {
  Object.defineProperty(window, 'isSecureContext', { value: false });
  for (const name of ['clipboard', 'locks', 'mediaDevices', 'serviceWorker'])
    Reflect.deleteProperty(Navigator.prototype, name);
  Reflect.deleteProperty(BaseAudioContext.prototype, 'audioWorklet');
  // Safari lets only the click itself copy, not what follows an answer of the server.
  const command = document.execCommand;
  Document.prototype.execCommand = function (...args) {
    return event?.type === 'click' && command.apply(this, args);
  };
}

test('a page that came over plain HTTP still copies an invitation, and says why it does not record', async () => {
  await using opened = await open_page('', {
    async prepare(page, services) {
      await speak_english(page);
      await page.context().addCookies([services.add_user().cookie]);
      await page.addInitScript(take_privileges);
    },
  });
  const { page, problems } = opened;
  await is_signed_in(page);
  for (const name of ['Collaboration', 'Start Collaboration', 'Copy Link', 'Copy Code'])
    await button(page, name).click();
  await notice(page, 'Invite code copied');
  const field = page.getByLabel('Invite Code', { exact: true });
  const code = await field.inputValue();
  await button(page, 'Enter Invite Code').click();
  await field.press('ControlOrMeta+V');
  expect([code.length, await field.inputValue()]).toEqual([6, code]);
  await page.keyboard.press('Escape');

  await open_category(page, 'Sound');
  await page.locator('.add-sound').click();
  await page.getByRole('menuitem', { name: 'Record' }).click();
  await notice(page, 'the browser does not let it use the microphone');
  expect(problems).toEqual([]);
});
