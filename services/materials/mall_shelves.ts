/** How the mall presents the shipped materials. */
import { type CatalogueEntry, catalogue, in_languages } from './catalogue.ts';

type Shelf = { name: string; filters: string[] };

const shelf = (zh: string, tw: string, en: string, ...filters: string[]): Shelf => ({
  name: in_languages(zh, tw, en),
  filters,
});

/** The page knows 21 and 22 as the categories of sounds. It leaves them out for the painter, so they come last. */
export const mall_categories: (Shelf & { id: string; subsets?: Shelf[] })[] = [
  { id: '1', ...shelf('角色形象', '角色形象', 'Character', 'CHARACTER') },
  {
    id: '2',
    ...shelf('背景', '背景', 'Background', 'GAME', 'LIFE', 'NATURE'),
    subsets: [
      shelf('游戏', '遊戲', 'Game', 'GAME'),
      shelf('生活', '生活', 'Life', 'LIFE'),
      shelf('自然', '自然', 'Nature', 'NATURE'),
    ],
  },
  {
    id: '3',
    ...shelf('道具', '道具', 'Item', 'ITEM', 'EFFECT'),
    subsets: [shelf('物品', '物品', 'Object', 'ITEM'), shelf('特效', '特效', 'Special Effect', 'EFFECT')],
  },
  { id: '4', ...shelf('界面', '界面', 'Interface', 'INTERFACE') },
  { id: '21', ...shelf('音效', '音效', 'Sound Effect', 'SOUND_EFFECT') },
  { id: '22', ...shelf('配乐', '配樂', 'Music', 'MUSIC') },
];

/** "/0002/0001" is the first subset of the second category. */
export function shelf_at(category_path: string) {
  const [category = 0, subset] = category_path.split('/000').slice(1).map(Number);
  const found = mall_categories[category - 1];
  return subset === undefined ? found : found?.subsets?.[subset - 1];
}

/** A theme has the materials with one of its words in their English name. `cover` is the name of a background. */
const themes = [
  {
    name: in_languages('太空探险', '太空探險', 'Into Space'),
    cover: 'Outer space',
    words: 'space spaceship astronaut alien robot rocket ufo planet earth moon$ comet laser teleport force',
  },
  {
    name: in_languages('海洋世界', '海洋世界', 'By the Sea'),
    cover: 'Coral reef under the sea',
    words:
      'sea beach waves fish pufferfish jellyfish octopus whale dolphin shark seal crab turtle pirate sailboat bubbles',
  },
  {
    name: in_languages('魔法城堡', '魔法城堡', 'Magic and Castles'),
    cover: 'Fairy-tale castle',
    words: 'castle dungeon knight wizard princess dragon unicorn ghost magic crown sword shield treasure crystal boss',
  },
  {
    name: in_languages('森林朋友', '森林朋友', 'Forest Friends'),
    cover: 'Forest',
    words: 'forest woods fox deer rabbit squirrel hedgehog owl bird frog bee butterfly snail cricket mushroom leaves',
  },
  {
    name: in_languages('城市交通', '城市交通', 'Around Town'),
    cover: 'Town street',
    words: 'city town race car bus truck train engine ambulance bicycle motorcycle helicopter airplane traffic siren',
  },
  {
    name: in_languages('跳跃闯关', '跳躍闖關', 'Jump and Run'),
    cover: 'Grassland level',
    words: 'platform pixel level coin jump spring spikes saw brick crate ladder flag key diamond ninja lives win over',
  },
];

const english_name = ({ material }: CatalogueEntry): string => JSON.parse(material.name).en;

export const mall_themes = themes.map(({ name, cover, words }, index) => {
  const pattern = new RegExp(`\\b(${words.replaceAll(' ', '|')})\\b`, 'i');
  return {
    id: String(index + 1),
    name,
    cover_url: catalogue.find((entry) => english_name(entry) === cover)?.material.resource_urls[0],
    entries: catalogue.filter((entry) => pattern.test(english_name(entry))),
  };
});
