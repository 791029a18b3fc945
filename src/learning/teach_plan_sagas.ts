export function* teach_plan_sagas() {
  yield* [];
}
