export function* entity_sagas() {
  yield* [];
}
