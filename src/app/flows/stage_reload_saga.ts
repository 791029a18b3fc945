export function* stage_reload_saga() {
  yield* [];
}
