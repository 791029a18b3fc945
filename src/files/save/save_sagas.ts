export function* save_sagas() {
  yield* [];
}
