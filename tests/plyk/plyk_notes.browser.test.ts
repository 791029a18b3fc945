import type { Locator } from 'playwright-core';
import { expect, test } from 'vitest';
import type { BlockSvg, Connection, NoteSvg, Plyk as PlykRoot, WorkspaceSvg } from '#plyk';
import { overlap } from '../../packages/plyk/src/drawing/area.ts';
import { at_rest } from '../support/browser.ts';
import { drag, lift, MOVE, near, open_workspace, read, SCORE } from '../support/plyk_page.ts';

declare const Plyk: typeof PlykRoot;
declare const workspace: WorkspaceSvg;

test('a note is written, moved, folded, coloured and thrown away, each as one step to undo', async () => {
  await using opened = await open_workspace();
  const { page, problems } = opened;
  const notes = async () => Object.values((await read(page)).comments);
  const note = page.locator('.blocklyNote');
  const steps: [do_it: () => Promise<void>, then: object][] = [
    [() => page.evaluate(() => workspace.add_note([300, 200])), { text: '', location: [300, 200] }],
    [
      async () => {
        await page.keyboard.type('Find seven keys before the night, '.repeat(9));
        // Whoever closes the window now loses no word.
        await expect.poll(notes).toMatchObject([{ text: 'Find seven keys before the night, '.repeat(9) }]);
        await page.keyboard.press('Escape');
      },
      { text: 'Find seven keys before the night, '.repeat(9) },
    ],
    [
      async () => {
        const box = await note.boundingBox();
        const [x, y] = [(box?.x ?? 0) + 20, (box?.y ?? 0) + 8];
        await page.mouse.move(x, y);
        await page.mouse.down();
        await page.mouse.move(x + 90, y - 90, { steps: 3 });
        await page.mouse.up();
      },
      { location: [400, 100] },
    ],
    [() => page.locator('.blocklyNoteFold').click(), { expanded: false }],
    [
      async () => {
        await note.click({ button: 'right' });
        await page.getByRole('menuitem', { name: 'Red' }).click();
      },
      { theme: 'RED_COMMENT' },
    ],
  ];
  const states = [await notes()];
  for (const [do_it, then] of steps) {
    await do_it();
    await expect.poll(notes).toMatchObject([then]);
    states.push(await notes());
  }
  for (const state of states.reverse().slice(1)) {
    await page.keyboard.press('Control+z');
    await expect.poll(notes).toEqual(state);
  }
  expect(problems).toEqual([]);
});

test('who writes on a note goes on with what a co-editor has added to it', async () => {
  await using opened = await open_workspace();
  const { page } = opened;
  await page.evaluate(() => workspace.add_note([300, 200]));
  await page.keyboard.type('Our plan');
  const add = (words: string) =>
    page.evaluate((more) => {
      const [note] = workspace.get_comments();
      note?.update({ text: note.get_record().text + more });
    }, words);
  await add(': seven keys');
  await page.keyboard.type('!');
  await page.keyboard.press('Home');
  await add(' And a moth.');
  await page.keyboard.type('1. ');
  await expect
    .poll(async () => Object.values((await read(page)).comments))
    .toMatchObject([{ text: '1. Our plan: seven keys! And a moth.' }]);
  const throw_away = () => page.evaluate(() => workspace.get_comments()[0]?.dispose());
  await throw_away();
  expect(await page.locator('.blocklyNoteInput').count(), 'words for a note that is gone').toBe(0);

  await page.evaluate(() => workspace.add_note([300, 200]));
  await page.keyboard.press('Escape');
  await page.locator('.blocklyNote').click({ button: 'right' });
  await throw_away();
  await page.getByRole('menuitem', { name: 'Red' }).click();
  expect(await page.locator('.blocklyNote').count(), 'a colour for a note that is gone').toBe(0);
});

test('keys that are meant for a note take no block away', async () => {
  await using opened = await open_workspace(
    '<block type="self_dialog" id="say" x="100" y="60"><comment>Hi</comment></block>',
  );
  const { page } = opened;
  const note = page.locator('.blocklyNote');
  await page.evaluate(() => workspace.add_note([300, 300]));
  await page.keyboard.press('Escape');
  const select_block = () => page.evaluate(() => workspace.select(workspace.get_block_by_id('say')));
  const turns: (() => Promise<void>)[] = [
    () => note.click(),
    () => note.locator('.blocklyNoteFold').click(),
    () => page.evaluate(() => workspace.add_note([300, 500])),
    () => page.locator('.blocklyBlockNote').click(),
    async () => {
      await page.locator('.blocklyBlockNote').click();
      // A co-editor removes it.
      await page.evaluate(() => workspace.get_block_by_id('say')?.set_comment_text(null));
      await page.locator('.blocklyNoteInput').waitFor({ state: 'detached' });
    },
  ];
  for (const turn_to_note of turns) {
    await select_block();
    await turn_to_note();
    await page.keyboard.press('Escape');
    await page.keyboard.press('Backspace');
    expect((await read(page)).blocks).toHaveProperty('say');
  }
});

test('the note on a block makes way when a wider block comes below', async () => {
  await using opened = await open_workspace(MOVE, '<block type="self_dialog" id="say"/>');
  const free = await opened.page.evaluate(() => {
    const block = (id: string) => workspace.get_block_by_id(id) as BlockSvg;
    block('move').set_comment_text('Go!');
    workspace.draw();
    block('move').next_connection?.connect(block('say').previous_connection as Connection);
    workspace.draw();
    const [, paper] = block('move').comment_svg?.children ?? [];
    return (paper?.getBoundingClientRect().left ?? 0) - block('say').svg_group.getBoundingClientRect().right;
  });
  expect(free).toBeGreaterThan(0);
});

test('the note on a block stays beside it while a step is held above', async () => {
  const script = '<block type="pen_up" id="top" x="400" y="100"><next><block type="pen_up" id="noted"/></next></block>';
  await using opened = await open_workspace(script, MOVE);
  const { page, problems } = opened;
  await page.evaluate(() => (workspace.get_block_by_id('noted') as BlockSvg).set_comment_text('Go!'));
  await lift(page, 'move');
  await page.mouse.move(...(await near(page, 'top', 8, 58)));
  await page.locator('.blocklyLanding').waitFor({ state: 'attached' });
  await at_rest(page);
  const [block, note] = await Promise.all(
    ['[data-id=noted] > .blocklyPath', '.blocklyBlockNote > g'].map((part) => page.locator(part).boundingBox()),
  );
  expect(note?.x).toBeGreaterThan((block?.x ?? 0) + (block?.width ?? 0));
  expect(problems).toEqual([]);
});

test('the note on a block stays below what one writes, and then makes way for a wider block', async () => {
  const script = ['pen_up" id="noted" x="100" y="60', 'pen_up', 'pen_up', 'self_go_forward'];
  const blocks = script.map((type) => `<block type="${type}">`).join('<next>');
  await using opened = await open_workspace(`${blocks}</block>${'</next></block>'.repeat(3)}`);
  const { page, problems } = opened;
  await page.evaluate(() => {
    const block = workspace.get_block_by_id('noted') as BlockSvg;
    block.set_comment_text('');
    block.edit_comment();
  });
  const [paper, input] = [page.locator('.blocklyNotePaper'), page.locator('.blocklyNoteInput')];
  const find_left = async (part: Locator) => Math.round((await part.boundingBox())?.x ?? 0);
  await page.keyboard.type('The cat goes on and on until it has reached the fence of the neighbour and looks over');
  await at_rest(page);
  const left = await find_left(paper);
  expect(await find_left(input)).toBe(left);
  await page.keyboard.press('Escape');
  await at_rest(page);
  expect(await find_left(paper)).toBeGreaterThan(left);
  expect(problems).toEqual([]);
});

test('the note on a block inside others covers none of them', async () => {
  const number = '<shadow type="math_number"><field name="NUM">10</field></shadow>';
  const add = '<block type="math_arithmetic" id="add"/>';
  const loop = `<block type="repeat_forever" id="loop" x="100" y="60"><statement name="DO"><block type="self_go_forward" id="move">
    <value name="steps"><block type="math_arithmetic"><value name="A">${add}</value><value name="B">${number}</value></block></value>
    </block></statement><next><block type="self_go_forward"><value name="steps">
    <block type="math_arithmetic"><value name="A"><block type="math_arithmetic"/></value></block></value></block></next></block>`;
  await using opened = await open_workspace(loop);
  const covered = await opened.page.evaluate(() =>
    ['add', 'move'].map((id) => {
      const block = workspace.get_block_by_id(id) as BlockSvg;
      block.set_comment_text('Go!');
      workspace.draw();
      const paper = block.comment_svg?.children[1]?.getBoundingClientRect();
      const others = [...document.querySelectorAll('.blocklyBlockCanvas .blocklyPath')].map((path) =>
        path.getBoundingClientRect(),
      );
      block.set_comment_text(null);
      return others.filter(
        ({ right, bottom, top }) => paper && right > paper.left && bottom > paper.top && top < paper.bottom,
      ).length;
    }),
  );
  expect(covered).toEqual([0, 0]);
});

test('notes on one step after the other cover none of each other, and stay while one scrolls', async () => {
  const add_step = (next: string) => `<block type="pen_up" x="100" y="60"><next>${next}</next></block>`;
  const steps = Array.from({ length: 60 }).reduce<string>(add_step, '');
  const loop = `<block type="repeat_forever" x="100" y="60"><statement name="DO">${steps}</statement><next>${steps}</next></block>`;
  await using opened = await open_workspace(loop);
  const [papers = {}, papers_above = {}] = await opened.page.evaluate(() => {
    workspace.scroll_to(0, -2600);
    for (const block of workspace.get_all_blocks())
      block.set_comment_text('Lift the pen before you go on to the next star');
    return [-2600, -2300].map((y) => {
      workspace.scroll_to(0, y);
      workspace.draw();
      const areas = [...document.querySelectorAll('.blocklyNotePaper')].map((paper) => [
        paper.closest<HTMLElement>('.blocklyBlock')?.dataset.id,
        paper.getBoundingClientRect().toJSON(),
      ]);
      return Object.fromEntries(areas) as Record<string, DOMRect>;
    });
  });
  const areas = Object.values(papers);
  expect(areas.length).toBeGreaterThan(10);
  expect(areas.filter((a, index) => areas.slice(index + 1).some((b) => overlap(a, b)))).toEqual([]);
  expect(Object.keys(papers_above)[1]).not.toBe(Object.keys(papers)[1]);
  for (const [id, { left }] of Object.entries(papers)) expect(papers_above[id]?.left ?? left).toBe(left);
});

test('the notes in a folded block take no room, and go along when it is copied', async () => {
  const steps = '<block type="pen_up"><next><block type="pen_up"><next><block type="pen_up"><comment>Go!</comment>';
  const inside = `${steps}</block>${'</next></block>'.repeat(2)}`;
  const loop = `<block type="repeat_forever" id="loop" collapsed="true" x="400" y="300"><statement name="DO">${inside}</statement></block>`;
  await using opened = await open_workspace(loop);
  const { page, problems } = opened;
  await page.mouse.click(...(await near(page, 'loop', 5, 20)));
  await page.keyboard.press('ControlOrMeta+c');
  await page.keyboard.press('ControlOrMeta+v');
  const { blocks } = await read(page);
  expect(Object.values(blocks).every(({ location }) => location.every(Number.isFinite))).toBe(true);
  expect(Object.values(blocks).filter(({ comment }) => comment)).toHaveLength(2);
  expect(problems).toEqual([]);
});

test('one can scroll to a note that others push far aside, also in a narrow window', async () => {
  const text = 'Here the butterfly waits until the moon has come up over the hills. '.repeat(2);
  const add_step = (next: string) =>
    `<block type="self_go_forward" x="100" y="60"><comment>${text}</comment><next>${next}</next></block>`;
  await using opened = await open_workspace([1, 2, 3, 4, 5].reduce(add_step, ''));
  await opened.page.setViewportSize({ width: 700, height: 600 });
  await at_rest(opened.page);
  const { right, view } = await opened.page.evaluate(() => {
    workspace.set_scale(2);
    workspace.scroll_within_content(-10_000, 0);
    workspace.draw();
    const papers = [...document.querySelectorAll('.blocklyBlockNote > :last-child')];
    const edges = papers.map((paper) => paper.getBoundingClientRect().right);
    return { right: Math.max(...edges), view: workspace.svg_root.getBoundingClientRect() };
  });
  expect(right).toBeGreaterThan(view.left);
  expect(right).toBeLessThan(view.right);
});

test('a long note is there to its end, however far below its block that is', async () => {
  const text = 'Here the butterfly waits until the moon has come up over the hills. '.repeat(30);
  const noted = `<block type="self_go_forward"><comment>${text}</comment></block>`;
  const loop = `<block type="repeat_forever"><statement name="DO">${noted}</statement></block>`;
  await using opened = await open_workspace(`<block type="pen_up" x="100" y="60"><next>${loop}</next></block>`);
  const bottom = await opened.page.evaluate(() => {
    workspace.scroll_within_content(0, -10_000);
    workspace.draw();
    return document.querySelector('.blocklyNotePaper')?.getBoundingClientRect().bottom;
  });
  expect(bottom).toBeGreaterThan(0);
  expect(bottom).toBeLessThan(opened.page.viewportSize()?.height ?? 0);
});

test('a note between the scripts stays as it is, whatever happens to them', async () => {
  await using opened = await open_workspace(MOVE, SCORE);
  const { page, problems } = opened;
  const near_move = (x: number, y: number) => near(page, 'move', x, y);
  const press = async (...keys: string[]) => {
    await page.mouse.click(...(await near_move(5, 20)));
    for (const key of keys) await page.keyboard.press(key);
  };
  const choose = async (name: string) => {
    await page.mouse.click(...(await near_move(5, 20)), { button: 'right' });
    await page.getByRole('menuitem', { name, exact: true }).click();
  };
  await page.evaluate(() => (workspace.new_comment('note') as NoteSvg).move_to(400, 160));
  const { comments } = await read(page);
  const edits: [number_of_scripts: number, edit: () => Promise<unknown>][] = [
    [2, async () => drag(page, 'score', await near_move(60, -80))],
    [2, async () => drag(page, 'move', await near_move(-150, 60))],
    [3, () => press('ControlOrMeta+c', 'ControlOrMeta+v')],
    [4, () => choose('Copy and paste')],
    [3, () => press('ControlOrMeta+x')],
    [4, () => page.keyboard.press('ControlOrMeta+z')],
    [3, () => press('Delete')],
    [4, () => page.keyboard.press('ControlOrMeta+z')],
    [3, () => choose('Delete')],
    [4, () => page.keyboard.press('ControlOrMeta+z')],
    [3, () => drag(page, 'move', [30, 400])],
  ];
  for (const [number_of_scripts, edit] of edits) {
    await edit();
    await expect.poll(() => page.evaluate(() => workspace.get_top_blocks().length)).toBe(number_of_scripts);
    expect((await read(page)).comments).toEqual(comments);
  }
  expect(problems).toEqual([]);
});

test('Clean Up leaves each note where it stands beside its script, uncovers the others, and does nothing twice', async () => {
  const sum = (inside = '') => `<block type="math_arithmetic"><value name="A">${inside}</value></block>`;
  const wide = `<block type="self_go_forward"><value name="steps">${sum(sum(sum()))}</value></block>`;
  const script = (id: string, x: number, y: number, next = '') =>
    `<block type="repeat_forever" id="${id}" x="${x}" y="${y}"><next>${next}</next></block>`;
  const remark = 'Here the butterfly waits until the moon has come up. ';
  await using opened = await open_workspace(
    script('narrow', 100, 300, script('inside', 0, 0, wide)),
    `<block type="pen_up" id="low" x="300" y="380"/>`,
    `<block type="pen_up" id="noted" x="700" y="380"><comment>${remark.repeat(3)}</comment></block>`,
    script('hidden', 100, 900),
    script('last', 100, 1200),
    script('covering', 100, 1500),
    script('copy', 260, 2000),
    script('copied', 100, 2000),
  );
  // The way from the script to its note.
  const beside: Record<string, [script: string, x: number, y: number]> = {
    above: ['narrow', 0, -140],
    'at the left': ['narrow', -220, 20],
    'above one that stands beside narrow rows': ['low', 0, -145],
    'beside one with a note on it': ['noted', 300, -30],
    'at the end': ['last', 190, 60],
    'above two': ['copied', 0, -140],
  };
  const alone = { 'on its own': [1200, 100], covered: [120, 1510], 'beside a hidden script': [260, 920] };
  const lined_up = await opened.page.evaluate(
    ([notes_beside, notes_alone]) => {
      const place_of = (id: string) => (workspace.get_block_by_id(id) as BlockSvg).get_location();
      const put = (id: string, [x, y]: number[]) => {
        const note = workspace.new_comment(id) as NoteSvg;
        note.update({ text: id, location: [x as number, y as number] });
      };
      for (const [id, [root, dx, dy]] of Object.entries(notes_beside)) {
        const [x, y] = place_of(root);
        put(id, [x + dx, y + dy]);
      }
      (workspace.get_block_by_id('hidden') as BlockSvg).set_chunk_visibility('translucent');
      Plyk.hooks.get_visibility = ({ visible }) => (visible === 'visible' ? visible : 'hidden');
      for (const [id, place] of Object.entries(notes_alone)) put(id, place);
      const clean = () => {
        workspace.clean_up();
        const notes = workspace.get_comments().map((note) => [note.id, note.get_area()] as const);
        const scripts = workspace.canvas.get_stacks().map(({ root, whole }) => [root.id, whole] as const);
        const ways = Object.entries(notes_beside).map(([id, [root]]) => {
          const [x, y] = place_of(root);
          const [left = 0, top = 0] = workspace.get_comment_by_id(id)?.get_location() ?? [];
          return [id, [root, left - x, top - y]];
        });
        return { areas: Object.fromEntries([...notes, ...scripts]), ways: Object.fromEntries(ways) };
      };
      return [clean(), clean()] as const;
    },
    [beside, alone] as const,
  );
  const [once, twice] = lined_up;
  expect(once.ways).toEqual(beside);
  expect(twice).toEqual(once);
  const { blocks } = await read(opened.page);
  const scripts = Object.values(blocks).filter(({ parent_id }) => parent_id === null);
  expect(new Set(scripts.map(({ location }) => location[0]))).toEqual(new Set([100]));
  // Beside its narrow rows there is room for a note.
  const { narrow: _, ...others } = once.areas;
  const areas = Object.entries(others);
  const covered = areas.flatMap(([id, area], index) =>
    areas.slice(index + 1).flatMap(([other, other_area]) => (overlap(area, other_area) ? [`${id}, ${other}`] : [])),
  );
  expect(covered).toEqual([]);
  expect(areas.toSorted(([, a], [, b]) => a.top - b.top).at(-1)?.[0]).toBe('hidden');
});

test('of a note without end only the beginning is drawn; the text stays whole', async () => {
  await using opened = await open_workspace(MOVE);
  const [drawn, kept] = await opened.page.evaluate(() => {
    const block = workspace.get_block_by_id('move') as BlockSvg;
    block.set_comment_text('m'.repeat(1_000_000));
    workspace.draw();
    const paper = document.querySelector('.blocklyBlockNote');
    return [paper?.textContent?.length, block.get_comment_text()?.length];
  });
  expect(drawn).toBeGreaterThan(1000);
  expect(drawn).toBeLessThan(20_000);
  expect(kept).toBe(1_000_000);
});
