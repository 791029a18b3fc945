export function* backpack_sagas() {
  yield* [];
}
