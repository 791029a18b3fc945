export function* cloud_manager_sagas() {
  yield* [];
}
