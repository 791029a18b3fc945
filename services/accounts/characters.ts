/** Names and pictures that tell local accounts apart from the start: an animal and a colour for each. */

type Animal = {
  en: string;
  zh: string;
  tw: string;
  /** What lies behind the head. */
  ears: string;
  /** What lies on it. */
  face: string;
};

const both = (shape: string) => `${shape}<g transform="matrix(-1 0 0 1 64 0)">${shape}</g>`;
const eyes = both('<circle cx="25" cy="35" r="2.6" fill="#333"/>');
const nose = '<ellipse cx="32" cy="42" rx="3.4" ry="2.4" fill="#333"/>';

const ANIMALS: Animal[] = [
  { en: 'Bear', zh: '小熊', tw: '小熊', ears: both('<circle cx="18" cy="21" r="7"/>'), face: eyes + nose },
  {
    en: 'Cat',
    zh: '小猫',
    tw: '小貓',
    ears: both('<path d="M13 32 15 10 30 21z"/>'),
    face: `${eyes}<path d="M28 40h8l-4 4z" fill="#333"/>`,
  },
  { en: 'Rabbit', zh: '小兔', tw: '小兔', ears: both('<ellipse cx="24" cy="15" rx="5" ry="13"/>'), face: eyes + nose },
  {
    en: 'Frog',
    zh: '小青蛙',
    tw: '小青蛙',
    ears: both('<circle cx="21" cy="22" r="8"/>'),
    face: `${both('<circle cx="21" cy="22" r="4.5" fill="#fff"/><circle cx="21" cy="22" r="2.4" fill="#333"/>')}<path d="M23 42q9 7 18 0" fill="none" stroke="#333" stroke-width="2.4" stroke-linecap="round"/>`,
  },
  {
    en: 'Chick',
    zh: '小鸡',
    tw: '小雞',
    ears: '<path d="M32 22q-7-6-3-13 2 4 4 4 1-3 4-3-1 7-5 12z"/>',
    face: `${eyes}<path d="M26 39h12l-6 8z" fill="#f08a24"/>`,
  },
  { en: 'Mouse', zh: '小老鼠', tw: '小老鼠', ears: both('<circle cx="15" cy="22" r="11"/>'), face: eyes + nose },
  {
    en: 'Koala',
    zh: '小考拉',
    tw: '小考拉',
    ears: both('<circle cx="14" cy="28" r="9"/>'),
    face: `${eyes}<ellipse cx="32" cy="40" rx="4" ry="6" fill="#333"/>`,
  },
];

const COLOURS = [
  { en: 'Blue', zh: '蓝色', tw: '藍色', light: '#dbe9ff', dark: '#5c92f0' },
  { en: 'Pink', zh: '粉色', tw: '粉色', light: '#ffe3ee', dark: '#f283ad' },
  { en: 'Green', zh: '绿色', tw: '綠色', light: '#dcf5e1', dark: '#57b972' },
  { en: 'Orange', zh: '橙色', tw: '橙色', light: '#ffe9d1', dark: '#f59b42' },
  { en: 'Purple', zh: '紫色', tw: '紫色', light: '#ece2ff', dark: '#a07be8' },
  { en: 'Yellow', zh: '黄色', tw: '黃色', light: '#fff6c9', dark: '#ecc02e' },
  { en: 'Red', zh: '红色', tw: '紅色', light: '#ffdfdc', dark: '#e86a60' },
  { en: 'Gray', zh: '灰色', tw: '灰色', light: '#e9ecf1', dark: '#8b98ab' },
];

const at = <T>(list: T[], index: number) => list[index % list.length] as T;

/** There are as many pairs as the product of the two lists, whose lengths have no common factor. */
const character = (user_id: number) => ({ animal: at(ANIMALS, user_id), colour: at(COLOURS, user_id) });

export function first_nickname(user_id: number, language: 'en' | 'zh' | 'tw') {
  const { animal, colour } = character(user_id);
  const round = Math.floor(user_id / (ANIMALS.length * COLOURS.length));
  const name = language === 'en' ? `${colour.en} ${animal.en}` : colour[language] + animal[language];
  return round > 0 ? `${name} ${round + 1}` : name;
}

/** A data URL. */
export function avatar_of(user_id: number) {
  const { animal, colour } = character(user_id);
  const head = `<g fill="${colour.dark}">${animal.ears}<circle cx="32" cy="37" r="18"/></g>`;
  const svg = `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 64 64" width="64" height="64"><rect width="64" height="64" fill="${colour.light}"/>${head}${animal.face}</svg>`;
  return `data:image/svg+xml,${encodeURIComponent(svg)}`;
}
