/** The length of a sound in seconds. */
export function audio_duration(url: string) {
  return new Promise<number>((done, fail) => {
    const audio = Object.assign(new Audio(), { preload: 'metadata', src: url });
    audio.onloadedmetadata = () => done(audio.duration);
    audio.onerror = () => fail(new Error('The sound cannot be loaded.'));
  });
}

export function restart_audio(audio?: HTMLAudioElement) {
  if (!audio) return;
  audio.pause();
  audio.currentTime = 0;
  return audio.play();
}
