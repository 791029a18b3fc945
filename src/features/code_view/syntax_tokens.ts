type Token = { text: string; kind?: 'comment' | 'string' | 'number' | 'keyword' | 'object' | 'call' };

const KEYWORDS = `and break def del elif else false False for function global if import in let not or pass return true
  True var while`.split(/\s+/);

const TOKEN = new RegExp(
  [
    '(?<comment>(?:#|//).*)',
    String.raw`(?<string>'(?:\\.?|[^'\\])*'?|"(?:\\.?|[^"\\])*"?)`,
    String.raw`(?<number>\d+(?:\.\d+)?(?:e[+-]?\d+)?)`,
    String.raw`(?<keyword>(?:${KEYWORDS.join('|')})(?!\p{XID_Continue}))`,
    String.raw`(?<object>(?:Velmora|Tavlon|[Mm]ath|random)(?=\.))`,
    String.raw`(?<call>\p{XID_Continue}+(?=\())`,
    String.raw`\p{XID_Continue}+|\s+|.`,
  ].join('|'),
  'gu',
);

/** Cuts one line of generated Python or JavaScript into what is coloured alike. */
export const tokenize = (line: string): Token[] =>
  [...line.matchAll(TOKEN)].map(({ 0: text, groups = {} }) => {
    const kind = Object.keys(groups).find((name) => groups[name] !== undefined) as Token['kind'];
    return kind ? { text, kind } : { text };
  });
