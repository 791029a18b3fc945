export function* plyk_sagas() {
  yield* [];
}
