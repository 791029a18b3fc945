/** What the environment check makes of its measurements. Texts are message ids after "device_detect_dialog/". */

export const DetectGrade = { GOOD: 0, WELL: 1, BAD: 2 } as const;
const { GOOD, WELL, BAD } = DetectGrade;

export type Judgement = {
  grade: (typeof DetectGrade)[keyof typeof DetectGrade];
  prefix?: string;
  /** A finished text. */
  value?: string;
  advice?: string;
  link?: { text: string; page: 'download' | 'webgl' };
};

/** `speed` in kB/s; 0 when the test failed, -1 when it took too long. */
export function judge_network(speed: number): Judgement {
  if (speed <= 0) return { grade: BAD, advice: 'no_speed_advice' };
  const measured = {
    prefix: 'current_network_speed',
    value: speed > 1024 ? `${(speed / 1024).toFixed(1)}MB/s` : `${speed}KB/s`,
  };
  if (speed >= 2048) return { grade: GOOD, ...measured, advice: 'fast_speed_advice' };
  if (speed >= 500) return { grade: WELL, ...measured, advice: 'middle_speed_advice' };
  return { grade: BAD, ...measured, advice: 'low_speed_advice', link: { text: 'download', page: 'download' } };
}

/** `chrome_version`: 0 for another browser. */
export function judge_browser(chrome_version: number): Judgement {
  if (chrome_version >= 58) return { grade: GOOD, prefix: 'current_broswer', value: `Chrome ${chrome_version}` };
  const link = { text: 'recommend_browser_des', page: 'download' } as const;
  return { grade: chrome_version >= 49 ? WELL : BAD, prefix: 'recommend_browser_advice', link };
}

export const judge_webgl = (is_supported: boolean): Judgement =>
  is_supported
    ? { grade: GOOD, advice: 'webgl_support_advice' }
    : { grade: BAD, advice: 'webgl_unsupport_advice', link: { text: 'enable_webgl', page: 'webgl' } };

export type SystemKind = 'XP' | 'WIN7_HIGHER' | 'MAC' | 'ELSE';

export const judge_system = (kind: SystemKind, user_agent: string): Judgement =>
  kind === 'XP'
    ? { grade: BAD, advice: 'xp_advice_advice' }
    : { grade: kind === 'ELSE' ? WELL : GOOD, value: get_os_info(user_agent) };

/** The first that fits counts: phones also name the systems of computers. */
const SYSTEMS: [name: string, marks: RegExp][] = [
  ['iOS', /iPhone|iPod|iPad/],
  ['Android OS', /Android/],
  ['BlackBerry OS', /BlackBerry|BB10/],
  ['Windows Mobile', /IEMobile/],
  ['Amazon OS', /Kindle/],
  ['Windows 3.11', /Win16/],
  ['Windows 95', /Windows 95|Win95|Windows_95/],
  ['Windows 98', /Windows 98|Win98/],
  ['Windows 2000', /Windows NT 5\.0|Windows 2000/],
  ['Windows XP', /Windows NT 5\.1|Windows XP/],
  ['Windows Server 2003', /Windows NT 5\.2/],
  ['Windows Vista', /Windows NT 6\.0/],
  ['Windows 7', /Windows NT 6\.1/],
  ['Windows 8', /Windows NT 6\.2/],
  ['Windows 8.1', /Windows NT 6\.3/],
  ['Windows 10', /Windows NT 10\.0/],
  ['Windows ME', /Windows ME/],
  ['Open BSD', /OpenBSD/],
  ['Sun OS', /SunOS/],
  ['Linux', /Linux|X11/],
  ['Mac OS', /Mac_PowerPC|Macintosh/],
  ['QNX', /QNX/],
  ['BeOS', /BeOS/],
  ['OS/2', /OS\/2/],
  ['Search Bot', /nuhk|Googlebot|Yammybot|Openbot|Slurp|MSNBot|Ask Jeeves\/Teoma|ia_archiver/],
];

/** The operating system's name and version. */
function get_os_info(user_agent: string) {
  const [name = ''] = SYSTEMS.find(([, marks]) => marks.test(user_agent)) ?? [];
  const version = name === 'Mac OS' ? /\d*_\d*_\d*/ : name.includes('Windows') ? /x\d\d/ : undefined;
  return name + (version?.exec(user_agent)?.[0].replaceAll('_', '.') ?? '');
}
