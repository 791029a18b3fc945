/** Releases store a label's id, which is its position: add new ones at the end. */
const NAMES = [
  ['游戏', '遊戲', 'Game', 'Jeu'],
  ['故事', '故事', 'Story', 'Histoire'],
  ['动画', '動畫', 'Animation', 'Animation'],
  ['音乐', '音樂', 'Music', 'Musique'],
  ['艺术', '藝術', 'Art', 'Art'],
  ['益智', '益智', 'Puzzle', 'Énigme'],
  ['科学', '科學', 'Science', 'Sciences'],
  ['工具', '工具', 'Tool', 'Outil'],
] as const;

export const WORK_LABELS = NAMES.map(([zh, tw, en, fr], index) => ({ id: index + 1, name: { zh, tw, en, fr } }));
