const english = {
  welcome: 'Your phone is about to become a gamepad.',
  connecting: 'Connecting…',
  room_full: 'Two players are connected already.',
  disconnected: 'Disconnected. Tap GO to play again.',
  unreachable: 'The computer cannot be reached. Are both on the same network?',
  swipe: 'Swipe here',
};
export type Texts = typeof english;

const by_language: [language: RegExp, texts: Texts][] = [
  [
    /^zh-(TW|HK|Hant)/i,
    {
      welcome: '你的手機馬上變成遊戲手柄。',
      connecting: '正在連接…',
      room_full: '已經有兩位玩家連接了。',
      disconnected: '連接已斷開，點擊 GO 再玩一次。',
      unreachable: '連不上電腦，請確認手機和電腦在同一個網絡。',
      swipe: '在這裡滑動',
    },
  ],
  [
    /^zh/i,
    {
      welcome: '你的手机马上变成游戏手柄。',
      connecting: '正在连接…',
      room_full: '已经有两位玩家连接了。',
      disconnected: '连接已断开，点击 GO 再玩一次。',
      unreachable: '连不上电脑，请确认手机和电脑在同一个网络。',
      swipe: '在这里滑动',
    },
  ],
  [
    /^fr/i,
    {
      welcome: 'Votre téléphone va devenir une manette.',
      connecting: 'Connexion…',
      room_full: 'Deux joueurs sont déjà connectés.',
      disconnected: 'Déconnecté. Touchez GO pour rejouer.',
      unreachable: 'L’ordinateur est injoignable. Êtes-vous sur le même réseau ?',
      swipe: 'Glissez ici',
    },
  ],
];

export const texts = by_language.find(([language]) => language.test(navigator.language))?.[1] ?? english;
