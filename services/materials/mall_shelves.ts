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
  { id: '4', ...shelf('界面', '介面', 'Interface', 'INTERFACE') },
  { id: '21', ...shelf('音效', '音效', 'Sound Effect', 'SOUND_EFFECT') },
  { id: '22', ...shelf('配乐', '配樂', 'Music', 'MUSIC') },
];

/** "/0002/0001" is the first subset of the second category. */
export function shelf_at(category_path: string) {
  const [category = 0, subset] = category_path.split('/000').slice(1).map(Number);
  const found = mall_categories[category - 1];
  return subset === undefined ? found : found?.subsets?.[subset - 1];
}

/** A theme has the materials with one of its words in their English name. */
function theme(id: string, name: string, words: string) {
  const pattern = new RegExp(`\\b(${words.replaceAll(' ', '|')})s?\\b`, 'i');
  const entries = catalogue.filter(({ material }) => pattern.test(JSON.parse(material.name).en));
  const cover: CatalogueEntry | undefined = entries.find(({ type }) => type === 'BACKGROUND') ?? entries[0];
  return { id, name, entries, cover_url: cover?.material.resource_urls[0] ?? '' };
}

export const mall_themes = [
  theme(
    '1',
    in_languages('太空探险', '太空探險', 'Into Space'),
    'space spaceship astronaut alien robot rocket ufo planet earth moon(?!.cake) mars comet laser teleport force',
  ),
  theme(
    '2',
    in_languages('海洋世界', '海洋世界', 'By the Sea'),
    'sea ocean underwater reef beach island wave fish pufferfish jellyfish octopus whale dolphin shark seal crab lobster turtle pirate sailboat speedboat bubble(?<!(speech|thought).bubble) splash palm',
  ),
  theme(
    '3',
    in_languages('魔法城堡', '魔法城堡', 'Magic and Castles'),
    'castle dungeon knight wizard princess dragon unicorn ghost magic crown sword shield treasure crystal bow sparkle fireball boss brave',
  ),
  theme(
    '4',
    in_languages('森林朋友', '森林朋友', 'Forest Friends'),
    'forest jungle fox deer rabbit squirrel hedgehog owl bird frog bee butterfly ladybug snail caterpillar cricket mushroom tree leaves tent',
  ),
  theme(
    '5',
    in_languages('城市交通', '城市交通', 'Around Town'),
    'city town street road race car bus truck train engine ambulance bicycle motorcycle helicopter airplane traffic siren house',
  ),
  theme(
    '6',
    in_languages('跳跃闯关', '跳躍闖關', 'Jump and Run'),
    'platform pixel level coin jump spring spike saw brick crate ladder flag key diamond jelly ninja lives health boing win over',
  ),
];
