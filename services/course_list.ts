import { in_languages } from './materials/catalogue.ts';

/** `file` names what tools/learning/make_lessons.ts writes, and `seconds` is the length of its videos. */
export const COURSES = [
  {
    id: 1,
    file: 'growing_dog',
    seconds: 53,
    title: in_languages('会长大的小狗', '會長大的小狗', 'The Growing Dog'),
    key1: in_languages('事件', '事件', 'Events'),
    key2: in_languages('声音', '聲音', 'Sound'),
    course_intro: in_languages('让角色回应你的点击。', '讓角色回應你的點擊。', 'Make a sprite answer your clicks.'),
    intro: in_languages('一只越叫越大的狗。', '一隻越叫越大的狗。', 'A dog that grows with every bark.'),
    opr_intro: in_languages('点一点大狗。', '點一點大狗。', 'Click the dog.'),
  },
  {
    id: 2,
    file: 'star_ship',
    seconds: 48,
    title: in_languages('摘星飞船', '摘星飛船', 'Star Ship'),
    key1: in_languages('循环', '循環', 'Loops'),
    key2: in_languages('游戏', '遊戲', 'Game'),
    course_intro: in_languages(
      '用三块积木完成一个游戏。',
      '用三塊積木完成一個遊戲。',
      'Finish a game with three blocks.',
    ),
    intro: in_languages('开着飞船接星星。', '開著飛船接星星。', 'Catch falling stars with your ship.'),
    opr_intro: in_languages('移动鼠标来驾驶飞船。', '移動鼠標來駕駛飛船。', 'Move the mouse to steer.'),
  },
  {
    id: 3,
    file: 'rainbow_sun',
    seconds: 54,
    title: in_languages('彩虹太阳', '彩虹太陽', 'Rainbow Sun'),
    key1: in_languages('画笔', '畫筆', 'Pen'),
    key2: in_languages('角度', '角度', 'Angles'),
    course_intro: in_languages(
      '用移动和旋转画出图案。',
      '用移動和旋轉畫出圖案。',
      'Draw a pattern by moving and turning.',
    ),
    intro: in_languages('瓢虫画的彩虹太阳。', '瓢蟲畫的彩虹太陽。', 'A sun, drawn by a ladybug.'),
    opr_intro: in_languages('点击开始，看它画画。', '點擊開始，看它畫畫。', 'Press Start and watch.'),
  },
];
