type Options = {
  /** Compares the parts as texts, and allows letters after their digits. */
  lexicographical?: boolean;
  /** Lets "4.11" equal "4.11.0". */
  zero_extend?: boolean;
};

/** 1, -1 or 0 as `a` is newer, older or equal; nothing when one of them is no version. */
export function compare_versions(a: string, b: string, { lexicographical, zero_extend }: Options = {}) {
  const [left, right] = [a.split('.'), b.split('.')];
  const is_part = (part: string) => (lexicographical ? /^\d+[A-Za-z]*$/ : /^\d+$/).test(part);
  if (![...left, ...right].every(is_part)) return undefined;
  if (zero_extend) {
    while (left.length < right.length) left.push('0');
    while (right.length < left.length) right.push('0');
  }
  for (const [i, part] of left.entries()) {
    const other = right[i];
    if (other === undefined) return 1;
    const [x, y] = lexicographical ? [part, other] : [Number(part), Number(other)];
    if (x !== y) return x > y ? 1 : -1;
  }
  return right.length > left.length ? -1 : 0;
}
