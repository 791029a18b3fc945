export function* theatre_sagas() {
  yield* [];
}
