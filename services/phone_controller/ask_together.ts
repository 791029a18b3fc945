/** Looks up once for all who ask meanwhile, or within the answer's lifetime in ms. */
export function ask_together<T>(look_up: () => Promise<T>, lifetime = 0) {
  let answer: Promise<T> | undefined;
  const forget = () => {
    answer = undefined;
  };
  return () => {
    answer ??= look_up().finally(() => (lifetime ? setTimeout(forget, lifetime).unref() : forget()));
    return answer;
  };
}
