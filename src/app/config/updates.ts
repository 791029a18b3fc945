/** True for versions "x.y.z" from 4 on, when `a` is newer than `b`. */
export function is_newer_version(a: string, b: string) {
  const [left, right] = [a.split('.').map(Number), b.split('.').map(Number)];
  const is_version = (parts: number[]) => parts.length === 3 && (parts[0] ?? 0) >= 4;
  if (!is_version(left) || !is_version(right)) return false;
  const differing = left.findIndex((part, i) => part !== right[i]);
  return differing >= 0 && (left[differing] ?? 0) > (right[differing] ?? 0);
}
