export function* hardware_sagas() {
  yield* [];
}
