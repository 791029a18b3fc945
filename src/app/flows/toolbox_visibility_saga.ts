export function* toolbox_visibility_saga() {
  yield* [];
}
