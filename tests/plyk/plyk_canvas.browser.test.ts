/*
 * Tests the canvas around the blocks: zooming and scrolling, where pasted scripts land, which
 * workspace the keys reach, and what undo does to the view. The tests start from the page's sample
 * scripts, whose texts and block types they use to find their targets. Positions move between page
 * pixels and workspace units, and the geometry is mostly worked out inside the page. Since pasting
 * and undoing may also move the view, several tests read it before and after each action.
 */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import type { Plyk as PlykRoot, WorkspaceSvg } from '#plyk';
import { at_rest, open_page } from '../support/browser.ts';

declare const Plyk: typeof PlykRoot;
declare const workspace: WorkspaceSvg;

/** Opens the engine's page with its sample scripts. */
async function open_workspace() {
  const opened = await open_page('packages/plyk/dev/');
  // The tests find blocks by the sample's texts, so they must not start before these are drawn.
  await opened.page.getByText('when game starts').waitFor();
  await at_rest(opened.page);
  return opened;
}

/**
 * Scale and scroll offsets are put into one flat object, with x and y beside the scale.
 */
const get_view = (page: Page) => page.evaluate(() => ({ scale: workspace.get_scale(), ...workspace.scroll_xy }));
const count_blocks = (page: Page) => page.evaluate(() => workspace.get_all_blocks().length);
/** The place in the workspace that is seen at a point of the page. */
const place_at = (page: Page, x: number, y: number) =>
  page.evaluate(([left, top]) => workspace.from_page(left, top).map(Math.round), [x, y] as const);

test('a wheel with Ctrl and two fingers zoom, and what is under them stays there', async () => {
  await using opened = await open_workspace();
  const { page, problems } = opened;
  const [x, y] = [700, 300];
  const place = await place_at(page, x, y);
  await page.mouse.move(x, y);
  // Ctrl has to be held while the wheel turns, as the wheel alone scrolls.
  await page.keyboard.down('Control');
  await page.mouse.wheel(0, -100);
  await page.keyboard.up('Control');
  await expect.poll(async () => (await get_view(page)).scale).toBeCloseTo(1.08);
  expect(await place_at(page, x, y)).toEqual(place);

  const touch = await page.context().newCDPSession(page);
  // Each number is a finger's distance from x, all at the same height, and its index serves as the
  // finger's id. With no numbers the list is empty, which lifts all fingers.
  const put_fingers = (type: 'touchStart' | 'touchMove' | 'touchEnd', ...beside: number[]) =>
    touch.send('Input.dispatchTouchEvent', { type, touchPoints: beside.map((dx, id) => ({ id, x: x + dx, y })) });
  const before = await get_view(page);
  // The first has scrolled when the second comes.
  await put_fingers('touchStart', -180);
  // The lone finger goes from -180 to -100, so the view must have moved by 80 before the second
  // one arrives.
  for (const beside of [-140, -100]) await put_fingers('touchMove', beside);
  await expect.poll(async () => (await get_view(page)).x).toBeCloseTo(before.x + 80);
  const scrolled_place = await place_at(page, x, y);
  // The fingers draw together from 200 to 100 pixels apart, which halves the scale from 1.08 to
  // 0.54. Their middle stays at x, so the place seen there must not change.
  await put_fingers('touchStart', -100, 100);
  await put_fingers('touchMove', -50, 50);
  await put_fingers('touchEnd');
  await expect.poll(async () => (await get_view(page)).scale).toBeCloseTo(0.54);
  expect(await place_at(page, x, y)).toEqual(scrolled_place);
  // Changes of the view are not edits and must leave the history empty.
  expect(await page.evaluate(() => workspace.get_undo_stack().length)).toBe(0);
  expect(problems).toEqual([]);
});

test('a view beyond the end of the blocks comes back without a jump; a press beside a scrollbar is a long way', async () => {
  await using opened = await open_workspace();
  const { page } = opened;
  // This goes far beyond what scrolling by hand would allow, which is the starting point for the
  // two wheel turns.
  await page.evaluate(() => workspace.scroll_to(3000, 0));
  await page.mouse.move(600, 400);
  await page.mouse.wheel(5, 0);
  await expect.poll(async () => (await get_view(page)).x).toBe(2995);
  // A view beyond the limit may come nearer to the blocks but not go further away: the way back to
  // 3000 is refused, and the view stays at 2995.
  await page.mouse.wheel(-5, 0);
  await expect.poll(async () => (await get_view(page)).x).toBe(2995);
  // The horizontal bar is the first one.
  const track = await page.locator('.blocklyScrollbar').first().boundingBox();
  // The press falls one pixel within the right end of the track, and the view has to go far to the
  // right, which makes x strongly negative.
  await page.mouse.click((track?.x ?? 0) + (track?.width ?? 0) - 1, (track?.y ?? 0) + 5);
  await expect.poll(async () => (await get_view(page)).x).toBeLessThan(-500);
});

test('Delete takes the selected block while the child is at the blocks; copies of it never hide one another', async () => {
  await using opened = await open_workspace();
  const { page } = opened;
  const before = await count_blocks(page);
  // With force, Playwright does not check first that the text itself would receive the click.
  const select = () => page.getByText('when game starts').click({ force: true });
  await select();
  // This click lands outside the workspace, so the Delete that follows must not touch the block
  // that was selected.
  await page.getByText('"blocks"').click();
  await page.keyboard.press('Delete');
  expect(await count_blocks(page)).toBe(before);
  await select();
  await page.keyboard.press('Control+c');
  await page.mouse.move(600, 600);
  for (const _ of [1, 2, 3]) await page.keyboard.press('Control+v');
  // Locations are turned into strings because a Set compares arrays by identity and would find
  // them all different.
  const places = await page.evaluate(() => workspace.get_top_blocks().map((block) => String(block.get_location())));
  expect(new Set(places).size).toBe(places.length);
  await page.keyboard.press('Delete');
  // Three pastes and one deletion make four entries to take back.
  for (const _ of [1, 2, 3, 4]) await page.keyboard.press('Control+z');
  await expect.poll(() => count_blocks(page)).toBe(before);
});

test('the menu of a number is that of its step, whose copy lies beside it; keys leave the step alone meanwhile', async () => {
  await using opened = await open_workspace();
  const { page } = opened;
  const find_loops = () =>
    page.evaluate(() => {
      const loops = workspace.get_all_blocks().filter(({ type }) => type === 'repeat_n_times');
      return loops.map((block) => block.get_location().map(Math.round));
    });
  // The defaults satisfy the types if no loop is found. The comparison at the end then fails, as
  // it expects two.
  const [[x = 0, y = 0] = []] = await find_loops();
  await page.getByText('times', { exact: true }).click({ force: true });
  await page.getByText('20', { exact: true }).click({ button: 'right', force: true });
  // The menu is open and the loop is selected, yet Delete must not remove it.
  await page.keyboard.press('Delete');
  await page.getByRole('menuitem', { name: 'Copy and paste' }).click();
  // Two loops in all means that the original is still there and that its copy is a new one, at the
  // same height and over 100 units to the right.
  expect(await find_loops()).toEqual([
    [x, y],
    [expect.toSatisfy((left) => left > x + 100), y],
  ]);
});

test('a second workspace has keys and history of its own, and leaves nothing behind', async () => {
  await using opened = await open_workspace();
  const { page, problems } = opened;
  // Elements and registered workspaces are counted together, so remains in either the page or the
  // engine's register show up.
  const look = () =>
    page.evaluate(() => [document.querySelectorAll(':not(.blocklyWidgetDiv)').length, Plyk.events.workspaces.size]);
  const before = await look();
  const blocks = await count_blocks(page);
  await page.evaluate(() => {
    const place = document.createElement('div');
    place.id = 'second';
    place.style.cssText = 'position: fixed; right: 0; bottom: 0; width: 400px; height: 300px';
    document.body.append(place);
    // The new workspace becomes Plyk.mainWorkspace, while the page's own variable still refers to
    // the first. The lines below depend on this difference.
    Plyk.inject(place);
    Plyk.xml.dom_to_workspace(
      Plyk.xml.text_to_dom('<xml><block type="pen_up" x="40" y="40"/></xml>'),
      Plyk.mainWorkspace as WorkspaceSvg,
    );
  });
  const second = page.locator('#second');
  await second.locator('.blocklyBlock').click({ position: { x: 6, y: 18 }, force: true });
  await page.keyboard.press('Delete');
  await second.locator('.blocklyBlock').waitFor({ state: 'detached' });
  // The key has emptied the second workspace and must have left the first one as it was.
  expect(await count_blocks(page)).toBe(blocks);
  // The undo brings the deleted block back, which the right click after it needs.
  await page.keyboard.press('Control+z');
  await second.locator('.blocklyBlock').click({ button: 'right', position: { x: 6, y: 18 }, force: true });
  await page.getByRole('menu').waitFor();
  await page.evaluate(() => {
    // The menu is still open at this point, so disposing has to take it away too for the counts to
    // match. Afterwards the first workspace is put back as the main one.
    Plyk.mainWorkspace?.dispose();
    Plyk.mainWorkspace = workspace;
    document.getElementById('second')?.remove();
  });
  expect(await look()).toEqual(before);
  expect(problems).toEqual([]);
});

test('what is pasted is seen whole and lies on no other script, wherever the mouse is', async () => {
  await using opened = await open_workspace();
  const { page } = opened;
  await page.getByText('when game starts').click({ force: true });
  await page.keyboard.press('Control+c');
  const size = page.viewportSize() ?? { width: 0, height: 0 };
  const at_script = await page.getByText('when game starts').boundingBox();
  // The points are a corner at the edge, the copied script itself, a place further in, and the
  // opposite corner. At the first and last the copy has to give way to stay in view.
  for (const [x, y] of [
    [5, 5],
    [at_script?.x ?? 0, at_script?.y ?? 0],
    [1000, 400],
    [size.width - 30, size.height - 30],
  ] as const) {
    await page.mouse.move(x, y);
    await page.keyboard.press('Control+v');
    const is_whole = await page.evaluate(() => {
      const view = workspace.get_view_area();
      // The newest stack is taken to be the last in the list. If it has no area, the answer is
      // undefined and the check below fails.
      const { area } = workspace.canvas.get_stacks().at(-1) ?? {};
      return (
        area && area.left > view.left && area.top > view.top && area.right < view.right && area.bottom < view.bottom
      );
    });
    expect(is_whole).toBe(true);
  }
  const covered = await page.evaluate(() => {
    const areas = workspace.canvas.get_stacks().map(({ area }) => area);
    // Each stack is paired with those after it, so no pair comes twice: three areas give (0, 1),
    // (0, 2) and (1, 2).
    const pairs = areas.flatMap((a, index) => areas.slice(index + 1).map((b) => [a, b] as const));
    // The comparisons are strict, so scripts that merely touch at an edge do not count as covering
    // one another.
    return pairs.filter(
      ([a, b]) => a && b && a.left < b.right && a.right > b.left && a.top < b.bottom && a.bottom > b.top,
    );
  });
  expect(covered).toEqual([]);
});

test('copies of a commented block do not cover the comments of each other', async () => {
  await using opened = await open_workspace();
  const { page } = opened;
  await page.evaluate(() => {
    const { clipboard } = workspace;
    // A step that can hang below another and is under 50 high is a plain one, without an open
    // mouth around other steps.
    const steps = workspace.get_all_blocks().filter((block) => block.previous_connection && block.height < 50);
    // Having nothing below it, the block is copied without followers, so the three notes belong to
    // three copies of the same block.
    const last = steps.find((block) => !block.get_next_block());
    last?.set_comment_text('Why');
    clipboard.copy(last ? [last] : []);
    // The clipboard must keep its content when the source is gone. Three pastes at one point then
    // have to find room for themselves and their comments.
    workspace.clear();
    for (const _ of [1, 2, 3]) clipboard.paste([400, 200]);
  });
  const papers = page.locator('.blocklyNotePaper');
  await expect.poll(() => papers.count()).toBe(3);
  // The rectangles are turned into plain objects so that their sides survive the way from the page
  // to the test.
  const boxes = await papers.evaluateAll((all) => all.map((paper) => paper.getBoundingClientRect().toJSON()));
  const covered = boxes.flatMap((a, index) =>
    boxes.slice(index + 1).filter((b) => a.left < b.right && a.right > b.left && a.top < b.bottom && a.bottom > b.top),
  );
  expect(covered).toEqual([]);
});

test('who takes back a paste or a tidying sees again what they saw before, unless they have scrolled since', async () => {
  await using opened = await open_workspace();
  const views = await opened.page.evaluate(() => {
    // Rounding and joining make two views comparable as text, for instance '-800 -600'.
    const view = () => Object.values(workspace.scroll_xy).map(Math.round).join(' ');
    const [block] = workspace.get_top_blocks();
    if (!block) throw new Error('There is no block.');
    block.move_to(900, 700);
    workspace.scroll_to(-800, -600);
    workspace.clipboard.copy([block]);
    // Both edits are run from the same start. Tidying moves the block away from where the view is,
    // and the paste near the lower right corner leaves too little room there, so each must move
    // the view.
    const edits = [() => workspace.clean_up(), () => workspace.clipboard.paste([innerWidth - 20, innerHeight - 20])];
    return edits.map((edit) => {
      const before = view();
      edit();
      const after = view();
      workspace.undo();
      const undone = view();
      // With true, undo goes forward and redoes the edit.
      workspace.undo(true);
      const redone = view();
      // The view is moved by hand after the edit, so the next undo must take back the edit and
      // leave the view at '-5 -5'.
      workspace.scroll_to(-5, -5);
      workspace.undo();
      const kept = view();
      // The edit has been undone by now, and this puts the view back as well, so the second edit
      // finds the same conditions as the first.
      workspace.scroll_to(-800, -600);
      return [before === after, undone === before, redone === after, kept];
    });
  });
  expect(views).toEqual([
    [false, true, true, '-5 -5'],
    [false, true, true, '-5 -5'],
  ]);
});
