export function* device_widget_sagas() {
  yield* [];
}
