// Loudspeakers and a microphone of a desktop's own, each of which other programs can play into.
import path from 'node:path';
import type { Desktop } from './desktop.ts';
import { until } from './processes.ts';
import { writeWav } from './sound.ts';

const NATIVE_FORMAT = 'rate=48000 channels=1';

async function startSound(desktop: Desktop, devices: string[]): Promise<void> {
  const socket = path.join(desktop.folder, 'sound');
  desktop.env.PULSE_SERVER = `unix:${socket}`;
  const modules = [`module-native-protocol-unix auth-anonymous=1 socket=${socket}`, ...devices];
  const loads = modules.flatMap((module) => ['-L', module]);
  desktop.spawn('pulseaudio', '-n', '--daemonize=no', '--exit-idle-time=-1', '--use-pid-file=no', ...loads);
  await until('the sound of the desktop', () =>
    desktop.run('pactl', 'set-default-source', 'microphone').then(
      () => true,
      () => false,
    ),
  );
}

/** A microphone that hears the same words again and again, on a computer without loudspeakers. */
export async function startMicrophoneAlone(desktop: Desktop, words: Float32Array): Promise<void> {
  const pipe = path.join(desktop.folder, 'microphone');
  const format = ['-f', 's16le', '-ar', '16000', '-ac', '1'];
  await startSound(desktop, [
    `module-pipe-source source_name=microphone file=${pipe} format=s16le rate=16000 channels=1`,
  ]);
  const file = writeWav(path.join(desktop.folder, 'words.wav'), words);
  desktop.spawn('ffmpeg', '-v', 'error', '-y', '-re', '-stream_loop', '-1', '-i', file, ...format, pipe);
}

/** The programs of the desktop find them by its environment, so start them first. */
export class Loudspeakers {
  readonly #desktop: Desktop;
  #files = 0;

  static async start(desktop: Desktop): Promise<Loudspeakers> {
    await startSound(desktop, [
      `module-null-sink sink_name=speakers ${NATIVE_FORMAT}`,
      `module-null-sink sink_name=voice ${NATIVE_FORMAT}`,
      'module-remap-source source_name=microphone master=voice.monitor',
    ]);
    await desktop.run('pactl', 'set-default-sink', 'speakers');
    return new Loudspeakers(desktop);
  }

  private constructor(desktop: Desktop) {
    this.#desktop = desktop;
  }

  /** Resolves when it has been played. "voice" is what somebody says to the microphone. */
  async play(samples: Float32Array, into: 'speakers' | 'voice'): Promise<void> {
    const file = writeWav(path.join(this.#desktop.folder, `played-${this.#files++}.wav`), samples);
    await this.#desktop.run('paplay', `--device=${into}`, file);
  }
}
