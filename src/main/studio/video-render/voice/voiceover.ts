// Speaks the voice-over lines of a storyboard, each into a file of its own.
import { mkdir, writeFile } from 'node:fs/promises';
import path from 'node:path';
import { errorMessage } from '../../../../shared/basics/errors.ts';
import { MINUTE_MS } from '../../../../shared/basics/time.ts';
import { DEFAULT_VOICE } from '../../../../shared/speech/voices.ts';
import type { Storyboard } from '../../../../shared/video/storyboard.ts';
import type { VoiceClip } from '../../../../shared/video/timeline.ts';
import { mediaSeconds } from '../../../core/files/media-file.ts';
import { logger } from '../../../core/log/logger.ts';
import { getSettings } from '../../../core/store/settings.ts';
import { readerClip } from '../../../speech/synthesis/speaking/clips.ts';
import { speakWithWindows } from '../../../speech/synthesis/speaking/windows-voice.ts';
import { spokenForm } from '../../../speech/synthesis/text/spoken-form.ts';

const log = logger('video vo');

const WINDOWS_LIMIT_MS = MINUTE_MS;

export interface SpokenClip extends VoiceClip {
  engine: 'agent-voice' | 'windows';
}

export interface VoiceoverOptions {
  dir: string;
  signal?: AbortSignal;
  voice?: string;
  speed?: number;
  onProgress?: (done: number, total: number) => void;
  /** Told why the agent's voice can speak no line, once. */
  onSilent?: (why: string) => void;
}

class Speaker {
  readonly #voice: string;
  readonly #speed: number;
  readonly #signal: AbortSignal | undefined;
  readonly #onSilent: VoiceoverOptions['onSilent'];
  /** One failure sends the rest of the lines to the other voice. */
  #isAgentUsable = true;

  constructor({ voice, speed, signal, onSilent }: VoiceoverOptions) {
    const { agentVoiceName, agentVoiceSpeed } = getSettings();
    this.#voice = voice || agentVoiceName || DEFAULT_VOICE;
    this.#speed = speed || Number(agentVoiceSpeed) || 1;
    this.#signal = signal;
    this.#onSilent = onSilent;
  }

  async speak(line: string, file: string): Promise<SpokenClip | undefined> {
    const text = spokenForm(line) || line;
    return (await this.#speakAsAgent(text, file)) ?? this.#speakAsWindows(text, file);
  }

  async #speakAsAgent(text: string, file: string): Promise<SpokenClip | undefined> {
    if (!this.#isAgentUsable) return undefined;
    try {
      const clip = await readerClip(text, this.#voice, this.#speed);
      await writeFile(file, clip.wav, 'base64');
      return { path: file, durSec: clip.seconds, engine: 'agent-voice' };
    } catch (error) {
      this.#isAgentUsable = false;
      log.warn(`agent voice unavailable, trying Windows' voice: ${errorMessage(error)}`);
      this.#onSilent?.(errorMessage(error));
      return undefined;
    }
  }

  async #speakAsWindows(text: string, file: string): Promise<SpokenClip | undefined> {
    if (!(await speakWithWindows(text, { wavFile: file, signal: this.#signal, limitMs: WINDOWS_LIMIT_MS })))
      return undefined;
    const durSec = await mediaSeconds(file);
    return durSec ? { path: file, durSec, engine: 'windows' } : undefined;
  }
}

/** The clips by the id of their scene, as the timing takes them. One that no voice could speak is missing. */
export async function synthesizeVoiceover(
  storyboard: Pick<Storyboard, 'scenes'>,
  options: VoiceoverOptions,
): Promise<ReadonlyMap<string, SpokenClip>> {
  const { dir, signal, onProgress } = options;
  const lines = storyboard.scenes.flatMap(({ id, vo }) => (vo?.trim() ? [{ id, line: vo.trim() }] : []));
  const speaker = new Speaker(options);
  const clips = new Map<string, SpokenClip>();
  await mkdir(dir, { recursive: true });
  for (const [index, { id, line }] of lines.entries()) {
    if (signal?.aborted) break;
    const file = path.join(dir, `vo-${id.replace(/[^A-Za-z0-9_-]/g, '_')}.wav`);
    const clip = await speaker.speak(line, file);
    if (clip) clips.set(id, clip);
    onProgress?.(index + 1, lines.length);
  }
  return clips;
}
