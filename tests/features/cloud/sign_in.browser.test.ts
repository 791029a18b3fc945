import { expect, test } from 'vitest';
import { notice } from '../../support/browser.ts';
import { button, choose_in_menu, editor_is_ready, open_editor } from '../../support/editor.ts';
import { sees_people } from '../realtime/editors.ts';
import { is_signed_in, open_signed_in } from './cloud_editor.ts';

const PHONE = '13812345678';

test('a child registers, signs out, forgets the password and gets in again', async () => {
  await using opened = await open_editor();
  const { page, services } = opened;
  const dialog = page.getByRole('dialog');
  const field = (name: string) => dialog.getByPlaceholder(name, { exact: true });
  const press = (name: string) => dialog.getByRole('button', { name, exact: true }).click();
  const agree = () => dialog.getByRole('checkbox').check();
  const code_requests: string[] = [];
  page.on('request', (request) => {
    if (/captcha\/(register|password\/reset)/.test(request.url())) code_requests.push(request.url());
  });
  async function prove_phone() {
    expect(await field('Mobile Phone').inputValue()).toBe(PHONE);
    await dialog.getByRole('button', { name: 'Get verification code' }).dblclick();
    await dialog.getByRole('button', { name: /code\(\d+\)/, disabled: true }).waitFor();
    await field('Verification Code').fill(services.codes.get(PHONE) ?? '');
  }

  await button(page, 'Save').click();
  // Chinese keyboards can type digits of another width.
  await field('Phone/Email/Username').fill('１３８１２３４５６７８');
  await press('Sign Up');
  await prove_phone();
  await field('Password(6-20 characters)').fill('first');
  await page.keyboard.press('Tab');
  await dialog.locator('[aria-invalid=true]').waitFor();
  expect(await page.locator(':focus').getAttribute('placeholder')).toBe('Verification Code');
  await field('Password(6-20 characters)').fill('first1');
  await agree();
  await page.keyboard.press('Enter');
  await notice(page, 'Saved to the cloud');
  await choose_in_menu(page, 'Pink Cat', 'Log Out');

  await button(page, 'Login').click();
  await field('Phone/Email/Username').fill(PHONE);
  await press('Reset Password');
  await prove_phone();
  await press('Next');
  await field('Password length must be between 6 and 20').fill('second2');
  await field('Confirm your password').fill('second2');
  await page.keyboard.press('Enter');
  await press('Sign In');

  await field('Phone/Email/Username').fill(PHONE);
  await agree();
  await field('Password').fill('first1');
  await press('Sign In');
  await dialog.getByText('The username or the password is wrong').waitFor();
  expect(await field('Password').inputValue()).toBe('');
  await page.keyboard.type('second2\n');
  await dialog.waitFor({ state: 'detached' });
  const focused = page.locator(':focus');
  await expect.poll(() => focused.getAttribute('aria-label')).toBe('Pink Cat');

  // Who has signed the community agreement before is not asked again.
  await page.evaluate(async () => void (await fetch('/orlin/v3/user/level/signature', { method: 'POST' })));
  await button(page, 'Publish').click();
  await page.getByRole('heading', { name: 'Post a work' }).waitFor();

  await page.reload();
  await editor_is_ready(page);
  await choose_in_menu(page, 'Pink Cat', 'Log Out');
  await button(page, 'Login').waitFor();
  const work = page.url();
  await page.reload();
  await field('Phone/Email/Username').fill(PHONE);
  await agree();
  await field('Password').fill('second2');
  await page.keyboard.press('Enter');
  await editor_is_ready(page);
  expect(page.url()).toBe(work);
  expect(code_requests).toHaveLength(2);
  expect(opened.problems.join()).not.toMatch(new RegExp(`${PHONE}|first1|second2`));
});

test('what needs an account goes on once the user is signed in, also when only a slow server says so', async () => {
  await using opened = await open_signed_in();
  const { page, services } = opened;
  const goes_on: Record<string, () => Promise<unknown>> = {
    Save: () => notice(page, 'Saved to the cloud'),
    Backpack: () => page.getByRole('dialog').getByText('No relevant material').waitFor(),
    Collaboration: () => page.locator('#coll_button [aria-expanded=true]').waitFor(),
  };
  for (const [name, has_gone_on] of Object.entries(goes_on)) {
    let answer = () => {};
    services.set_fault('/web/users/details', { until: new Promise<void>((done) => (answer = done)) });
    await page.reload();
    await editor_is_ready(page);
    await button(page, name).click();
    await page.getByRole('dialog').getByPlaceholder('Password').waitFor();
    answer();
    await has_gone_on();
  }
});

test('a window shows who has signed in or out in another one: it saves to their works', async () => {
  await using opened = await open_signed_in();
  const { page, services } = opened;
  const other = await page.context().newPage();
  await other.goto(services.url);
  await is_signed_in(other);
  await choose_in_menu(other, 'Child 1', 'Log Out');
  await button(page, 'Login').waitFor();

  await page.context().addCookies([services.add_user().cookie]);
  await other.reload();
  await button(page, 'Child 2').waitFor();
});

test('a window whose work is co-edited shows who has signed out in another one as soon as it leaves the work', async () => {
  await using opened = await open_signed_in();
  const { page, services, user } = opened;
  await button(page, 'Save').click();
  await page.waitForURL('**/#*');
  await user.request('POST', `/coll/tavlon/${page.url().split('#')[1]}`);
  await page.reload();
  await sees_people(page, 1);

  const other = await page.context().newPage();
  await other.goto(services.url);
  await is_signed_in(other);
  await choose_in_menu(other, 'Child 1', 'Log Out');
  await button(other, 'Login').waitFor();
  await choose_in_menu(page, 'File', 'New Project');
  await button(page, 'New Blank Project').click();
  await button(page, 'Login').waitFor();
});

test('who signs in before a slow server has said that nobody is signed in stays so', async () => {
  await using opened = await open_editor();
  const { page, services } = opened;
  const { phone_number } = services.add_user();
  let answer = () => {};
  services.set_fault('/web/users/details', { until: new Promise<void>((done) => (answer = done)) });
  await page.reload();
  await editor_is_ready(page);
  await button(page, 'Login').click();
  const dialog = page.getByRole('dialog');
  await dialog.getByRole('tab', { name: 'By SMS' }).click();
  await dialog.getByPlaceholder('Mobile Phone').fill(phone_number);
  await button(page, 'Get verification code').click();
  await dialog.getByRole('button', { name: /code\(\d+\)/ }).waitFor();
  await dialog.getByPlaceholder('Verification Code').fill(services.codes.get(phone_number) ?? '');
  await dialog.getByRole('checkbox').check();
  await page.keyboard.press('Enter');
  await button(page, 'Child 1').waitFor();

  const is_known = page.waitForResponse((said) => said.url().endsWith('/web/users/details') && said.status() === 200);
  answer();
  await is_known;
  expect(await button(page, 'Login').count()).toBe(0);
});
