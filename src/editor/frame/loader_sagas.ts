export function* loader_sagas() {
  yield* [];
}
