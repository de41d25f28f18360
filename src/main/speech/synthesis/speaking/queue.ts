// The agent's lines, spoken one after another in the order they were given.
import { errorMessage } from '../../../../shared/basics/errors.ts';
import { oneAtATime } from '../../../../shared/basics/in-turn.ts';
import { MINUTE_MS, SECOND_MS } from '../../../../shared/basics/time.ts';
import { DEFAULT_VOICE } from '../../../../shared/speech/voices.ts';
import { logger } from '../../../core/log/logger.ts';
import { playingTime, voicePlayer } from './player.ts';
import { type Piece, prepareLine } from './prepare-line.ts';
import { holdRoom, releaseRoom } from './room.ts';
import { speakable } from './speakable.ts';
import { hasWindowsVoice, speakWithWindows } from './windows-voice.ts';

const log = logger('tts');

const STATUS_SHELF_LIFE_MS = 20 * SECOND_MS;
const SHELF_LIFE_MS = 2 * MINUTE_MS;

export interface SpeakOptions {
  /** Makes the status lines that wait obsolete. */
  priority?: boolean;
  /** A status line: skipped while anything else is being said. */
  drop?: boolean;
  speed?: number;
}

interface Line {
  words: string;
  voice: string;
  speed: number;
  isStatus: boolean;
  acceptedAt: number;
  /** How many lines with priority came before it. */
  generation: number;
  /** Aborted by the next hush. */
  hushed: AbortSignal;
}

const prepareInTurn = oneAtATime();
const playInTurn = oneAtATime();

let queued = 0;
let generation = 0;
let hush = new AbortController();
let statistics = { synthMs: 0, playMs: 0, clips: 0 };

export function isSpeaking(): boolean {
  return queued > 0;
}

export function speechStats(): Readonly<typeof statistics> {
  return statistics;
}

export function resetSpeechStats(): void {
  statistics = { synthMs: 0, playMs: 0, clips: 0 };
}

function isStale({ words, isStatus, acceptedAt, ...line }: Line): boolean {
  if (line.hushed.aborted || (isStatus && line.generation !== generation)) return true;
  const waited = Date.now() - acceptedAt;
  if (waited <= (isStatus ? STATUS_SHELF_LIFE_MS : SHELF_LIFE_MS)) return false;
  log.info(`dropped a line of ${words.length} characters that waited ${Math.round(waited / SECOND_MS)}s`);
  return true;
}

/** Null for a line that is not to be heard any more. */
async function prepare(line: Line): Promise<Piece[] | null> {
  if (isStale(line)) return null;
  const { words, voice, speed, hushed } = line;
  if (!voicePlayer.current) return [{ text: words }];
  return prepareLine(words, { voice, speed, isWanted: () => !hushed.aborted });
}

async function playClip(wav: string, seconds: number, hushed: AbortSignal): Promise<void> {
  statistics.clips++;
  voicePlayer.current?.play(wav);
  const startedAt = Date.now();
  try {
    await playingTime(seconds, hushed);
  } finally {
    statistics.playMs += Date.now() - startedAt;
  }
}

async function play(pieces: readonly Piece[], hushed: AbortSignal): Promise<void> {
  const startedAt = Date.now();
  if (!hasWindowsVoice() && pieces.some(({ clip, isMain }) => isMain && !clip)) return;
  for (const [index, { text, clip, isMain }] of pieces.entries()) {
    if (!clip) {
      const isHeard = await speakWithWindows(text, { signal: hushed });
      if (!isHeard && isMain) return;
    } else {
      const made = await clip.catch((error: unknown) => {
        if (!hushed.aborted) log.warn(`synthesis failed: ${errorMessage(error)}`);
      });
      if (hushed.aborted || !voicePlayer.current) return;
      if (!made) {
        const rest = pieces.slice(index).map((piece) => piece.text);
        await speakWithWindows(rest.join(' '), { signal: hushed });
        return;
      }
      if (index === 0) statistics.synthMs += Date.now() - startedAt;
      await playClip(made.wav, made.seconds, hushed);
    }
    if (hushed.aborted) return;
  }
}

/** Never fails. What no local voice can say is left to the Windows voice. */
export function speak(
  text: string,
  voice: string = DEFAULT_VOICE,
  { priority = false, drop = false, speed = 1 }: SpeakOptions = {},
): void {
  const words = speakable(text);
  if (!words || (drop && isSpeaking())) return;
  if (priority) generation++;
  const line: Line = {
    words,
    voice,
    speed,
    isStatus: drop,
    acceptedAt: Date.now(),
    generation,
    hushed: hush.signal,
  };
  queued++;
  const preparing = prepareInTurn(() => prepare(line)).catch((error: unknown) => {
    log.warn(`could not prepare a line: ${errorMessage(error)}`);
    return null;
  });
  const leaveRoom = holdRoom();
  void playInTurn(async () => {
    try {
      const pieces = await preparing;
      if (pieces && !line.hushed.aborted) await play(pieces, line.hushed);
    } catch (error) {
      if (!line.hushed.aborted) log.warn(`could not speak a line: ${errorMessage(error)}`);
    } finally {
      queued--;
      leaveRoom();
    }
  });
}

/** Silences what is being said and all that waits. */
export function stopSpeaking(): void {
  generation++;
  hush.abort();
  hush = new AbortController();
  releaseRoom();
  voicePlayer.current?.control({ type: 'stop' });
}
