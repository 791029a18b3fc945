export function* face_detect_sagas() {
  yield* [];
}
