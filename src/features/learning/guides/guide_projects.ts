/** The six guides. Their projects and clips are made by `tools/learning/guides/`. */

/** Two blocks of a guide's project that have to be joined. */
export type GuideConnection = {
  /**
   * Both ids are those of blocks saved in the project file, so a project made anew needs its joins
   * checked again.
   */
  parent_id: string;
  child_id: string;
  /** The child hangs on the parent's second connection of the type, not on its first. */
  is_parent_c_block?: boolean;
  /** A `CONNECTION_TYPE` of the block engine; without it, the next statement. */
  connection_type?: number;
};

/**
 * A new name also needs an entry in `guide_commands`, whose record type demands one for each.
 */
export type GuideCommand = 'expand_style_panel' | 'collapse_style_panel' | 'select_first_actor';
/**
 * Each name needs a selector and a layout in `guide_layout.ts`.
 */
export type HighlightArea = 'STAGE' | 'STAGE-STYLE-PANEL' | 'WORKSPACE';

export type GuideStep = {
  tips: string;
  /** Run when the step begins. */
  commands?: GuideCommand[];
  /**
   * BUTTON passes by the bubble's button, CONNECT-BLOCK once a snap leaves all of `connect_blocks`
   * holding, and START-WORK when the program starts, which ends the guide.
   */
  pass_condition: 'BUTTON' | 'CONNECT-BLOCK' | 'START-WORK';
  /**
   * Without it no button is drawn, so a BUTTON step could not be passed.
   */
  btn_text?: string;
  /**
   * Enlarges the bubble and hides the stepper. The overlay counts one step fewer than the list
   * holds, so this belongs on the first step alone.
   */
  is_intro?: true;
  /** Without it the whole window is dimmed. */
  hightlight_area?: HighlightArea;
  video_url?: string;
  /**
   * A CONNECT-BLOCK step needs it: without it nothing watches the workspace.
   */
  connect_blocks?: GuideConnection[];
};

/** Its URLs are relative to the configuration's `tv_path`. */
export type GuideProject = { tpx_url: string; steps: GuideStep[] };

/**
 * What differs between the guides; `guide_of` adds the steps they share. `name` is also part of
 * the project's file name, so the two change together.
 */
type GuideRow = { name: string; intro: string[]; choose: string; snap: string; run: string; joins: GuideConnection[] };

const FOLDER = 'tavlon/new_player_guide_v2_210206';
const INPUT_VALUE = 1;
const HELLO = '你好，我是维莫拉！';

/**
 * Leaves `connection_type` out, so the checker takes the parent's first next-statement connection,
 * which on a C block is its body.
 */
const statement = (parent_id: string, child_id: string): GuideConnection => ({ parent_id, child_id });
/**
 * The child has to sit in the parent's first connection of this type.
 */
const value = (parent_id: string, child_id: string) => ({ parent_id, child_id, connection_type: INPUT_VALUE });

/**
 * The position numbers the guide: the first row is guide 1, in the map's key, the project's file
 * name and the folder of its clips. A row put in between would renumber those after it.
 */
const rows: GuideRow[] = [
  {
    name: '水果切切乐',
    intro: ['你好！我是维莫拉！', '体验作品的时候感觉难度大吗？', '跟着我一起去改造这款作品吧！'],
    choose: '首先，选择你喜欢水果刀颜色！',
    snap: '然后，我们通过拼接这块积木，来实现游戏中时间减缓的效果！',
    run: '真棒！点击开始！快去体验升级版的水果切切乐！',
    joins: [
      statement('X3R9hZGWsY2dGojVyFmM', 'F27TdymNNEjYuISIUobl'),
      value('X3R9hZGWsY2dGojVyFmM', 'Rqd71qGbfkzo0fHyptTP'),
    ],
  },
  {
    name: '太空大战',
    intro: [HELLO, '跟着我一起去升级作品中飞船的武器库吧！'],
    choose: '首先，选择你喜欢的子弹样式！',
    snap: '然后，让我们拼接这块积木，来升级子弹系统！',
    run: '真棒！点击开始！快去体验升级后的武器吧！',
    joins: [
      statement('05ufohYBOv9bh9qP9V4o', 'BJAw9EXDi2HCA5u4t7Wj'),
      statement('BJAw9EXDi2HCA5u4t7Wj', 'HBJgXCgBkG0K4ozATw7T'),
      value('05ufohYBOv9bh9qP9V4o', 'qyRyxAeDI1I7ZHN99xmN'),
    ],
  },
  {
    name: '飞跃丛林',
    intro: [HELLO, '跟着我一起来一起改造这款作品吧！'],
    choose: '首先，选择你喜欢的飞行角色！',
    snap: '然后，让我们拼接这块积木，实现角色无敌的效果！',
    run: '真棒！点击开始！快去体验飞行无敌的效果吧！',
    joins: [statement('xncjG7lmIEYsQkHobMww', 'OgVIo6p67f8AZRL1gkbx')],
  },
  {
    name: '维莫拉向前冲',
    intro: [HELLO, '跟着我一起来给角色增加技能！'],
    choose: '首先，选择你喜欢的技能！',
    snap: '然后，让我们拼接这块积木，实现怪物靠近的时候放技能的效果！',
    run: '真棒！点击开始！快去体验维莫拉放技能的效果吧！',
    joins: [
      statement('BJLDrISvZtavn6ngZSfX', 'nW4Z1BpoY1yxEE7JfUa1'),
      value('BJLDrISvZtavn6ngZSfX', 'B04m9WEPP8A9allM1HED'),
    ],
  },
  {
    name: '3D圣诞树',
    intro: [HELLO, '跟着我一起来创作一个3D圣诞树吧！'],
    choose: '首先，选择你喜欢的圣诞树颜色！',
    snap: '然后，让我们拼接这块积木， 实现圣诞树变色的效果！',
    run: '真棒！点击开始！看一下我们做的圣诞树吧！',
    joins: [statement('a0niguiHTxfVJcaBVqa2', '4oJowsJJwDH4EayLhkOw')],
  },
  {
    name: 'MIDI音乐小花',
    intro: [HELLO, '跟着我一起创作音乐游戏吧！', '跟着我一起去改造这款作品吧！'],
    choose: '首先，选择你喜欢的小花颜色！',
    snap: '然后，让我们拼接这块积木，实现不同颜色小花，歌曲不同的效果！',
    run: '真棒！点击开始！一起体验一下我们的作品！',
    joins: [statement('7lcdYZUoXnJDzWoLYN17', 'h0uL0eaqzjPRe51ZblRi')],
  },
];

/**
 * Makes the four steps in their fixed order: intro, choice, snap and run. A step's index in the
 * list is also the number of its clip.
 */
function guide_of({ name, intro, choose, snap, run, joins }: GuideRow, id: number): GuideProject {
  // Step 2 of guide 3 gives 'tpx_3_步骤视频/step_2.mp4' in the step folder. The intro, step 0, has no
  // clip.
  const clip = (step: number) => `${FOLDER}/step/tpx_${id}_步骤视频/step_${step}.mp4`;
  return {
    tpx_url: `${FOLDER}/tpx/${id}_${name}.tpx4`,
    steps: [
      {
        tips: intro.join('\n'),
        is_intro: true,
        commands: ['expand_style_panel'],
        pass_condition: 'BUTTON',
        btn_text: '开始创作',
      },
      {
        tips: choose,
        video_url: clip(1),
        hightlight_area: 'STAGE-STYLE-PANEL',
        pass_condition: 'BUTTON',
        btn_text: '我选好了',
      },
      {
        tips: snap,
        video_url: clip(2),
        hightlight_area: 'WORKSPACE',
        commands: ['collapse_style_panel', 'select_first_actor'],
        pass_condition: 'CONNECT-BLOCK',
        connect_blocks: joins,
      },
      { tips: run, video_url: clip(3), hightlight_area: 'STAGE', pass_condition: 'START-WORK' },
    ],
  };
}

/** By the `guide_id` of the page's URL. */
export const guide_v2_projects = new Map(rows.map((row, index) => [String(index + 1), guide_of(row, index + 1)]));
