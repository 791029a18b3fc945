import { execFile } from 'node:child_process';
import { mkdtemp, readFile, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { promisify } from 'node:util';

const TIMEOUT = 20_000;
const FILE = 'speech.wav';

const WINDOWS_SCRIPT = `
  [Console]::InputEncoding = [Text.Encoding]::UTF8
  Add-Type -AssemblyName System.Speech
  $voice = New-Object System.Speech.Synthesis.SpeechSynthesizer
  $voice.SetOutputToWaveFile((Join-Path $PWD '${FILE}'))
  $voice.Speak([Console]::In.ReadToEnd())
  $voice.Dispose()`;

/** A program that reads a text from stdin, and writes its sound to `FILE` in the working folder. */
function voice_command(is_chinese: boolean): [program: string, args: string[]] {
  if (process.platform === 'win32') return ['powershell', ['-NoProfile', '-Command', WINDOWS_SCRIPT]];
  if (process.platform === 'darwin')
    return ['say', [...(is_chinese ? ['-v', 'Tingting'] : []), '--data-format=LEI16@22050', '-o', FILE]];
  return ['espeak-ng', ['-v', is_chinese ? 'cmn-latn-pinyin' : 'en', '-s', '150', '-w', FILE, '--stdin']];
}

/** A WAV file of the text, spoken by a voice of the system. Rejects where there is none. */
export async function synthesize(text: string) {
  const cwd = await mkdtemp(join(tmpdir(), 'tavlon-speech-'));
  try {
    const [program, args] = voice_command(/\p{Script=Han}/u.test(text));
    const run = promisify(execFile)(program, args, { cwd, timeout: TIMEOUT, windowsHide: true });
    // A program that is missing closes the pipe; `run` tells of it.
    run.child.stdin?.on('error', () => {}).end(`${text}\n`);
    await run;
    return await readFile(join(cwd, FILE));
  } finally {
    await rm(cwd, { recursive: true, force: true });
  }
}
