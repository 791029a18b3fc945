export function* tpxp_load_sagas() {
  yield* [];
}
