// The hidden page that listens to the computer and to the room, and decodes sound files.
import { clamp } from '../../../../shared/basics/numbers.ts';
import { asRecord, asString } from '../../../../shared/basics/records.ts';
import { SECOND_MS, type Timer } from '../../../../shared/basics/time.ts';
import { type SongCapture, type SongHeard, type SongSource } from '../../../../shared/song/listening.ts';
import { platform } from '../../../../platform/current.ts';
import { listen } from '../../../core/bridge/handle.ts';
import { logger } from '../../../core/log/logger.ts';
import { forwardRendererLogs } from '../../../core/windows/renderer-logs.ts';
import { pushWhenLoaded, SingleWindow } from '../../../shell/panels/floating/floating-window.ts';
import type { HeardClip } from '../match.ts';
import { describeChannel, earState, hasSignal } from './levels.ts';
import { EARS, LiveBuffer } from './live-buffer.ts';

const log = logger('song');

const MIN_MS = SECOND_MS;
const MAX_MS = 20 * SECOND_MS;
/** The page opens both sources before it starts to count. */
const ANSWER_GRACE_MS = 8 * SECOND_MS;
const DECODE_MS = 30 * SECOND_MS;

/** Whoever waits for the page, by the id of their request. Each is answered once. */
const captures = new Map<string, (heard: SongHeard | null) => void>();
const decodes = new Map<string, (samples: Float32Array | null) => void>();
const buffers = new Map<string, LiveBuffer>();
let lastId = 0;

const ear = new SingleWindow(() => {
  const created = platform().windows.create({
    name: 'song-listen',
    kind: 'hidden',
    bounds: { width: 360, height: 200 },
    focusable: false,
  });
  forwardRendererLogs(created);
  created.on('crashed', () => created.close());
  // A page that is gone answers nobody.
  created.on('closed', () => {
    for (const finish of [...captures.values(), ...decodes.values()]) finish(null);
  });
  created.load({ route: '/song-listen' });
  return created;
});

export interface LiveListening {
  audio: LiveBuffer;
  /** What the first ear with signal heard. */
  done: Promise<HeardClip | null>;
}

/** Resolves once: with the page's answer, or with null when the time is over. */
function waitFor<Answer>(
  waiting: Map<string, (answer: Answer | null) => void>,
  id: string,
  ms: number,
  what: string,
): Promise<Answer | null> {
  return new Promise((resolve) => {
    const timer: Timer = setTimeout(() => {
      log.warn(`${what} ${id} did not answer within ${ms}ms`);
      finish(null);
    }, ms);
    function finish(answer: Answer | null): void {
      clearTimeout(timer);
      waiting.delete(id);
      resolve(answer);
    }
    waiting.set(id, finish);
  });
}

async function capture(id: string, ms: number, signal: AbortSignal): Promise<SongHeard | null> {
  if (signal.aborted) return null;
  const answer = waitFor(captures, id, ms + ANSWER_GRACE_MS, 'capture');
  const cancel = () => {
    pushWhenLoaded(ear.get(), 'song:cancel', id);
    captures.get(id)?.(null);
  };
  signal.addEventListener('abort', cancel, { once: true });
  pushWhenLoaded(ear.get(), 'song:listen', id, ms);
  try {
    return await answer;
  } finally {
    signal.removeEventListener('abort', cancel);
  }
}

function pick(captured: SongHeard): HeardClip | null {
  const source = EARS.find((name) => hasSignal(earState(captured[name], name)));
  if (!source) return null;
  const { pcm, level } = captured[source];
  return { pcm, source, ms: captured.ms, level };
}

/** Both ears at once. What they hear can be read from `audio` as it comes. */
export function listenLive(ms: number, signal: AbortSignal): LiveListening {
  const length = clamp(Math.round(ms), MIN_MS, MAX_MS);
  const id = `l${++lastId}`;
  const audio = new LiveBuffer();
  try {
    ear.ensure();
  } catch (error) {
    log.error('could not open the capture window:', error);
    audio.end();
    return { audio, done: Promise.resolve(null) };
  }
  buffers.set(id, audio);
  const done = capture(id, length, signal).then((captured) => {
    buffers.delete(id);
    audio.end(captured);
    if (!captured) return null;
    const heard = pick(captured);
    const [loopback, microphone] = EARS.map((name) => `${name} ${describeChannel(captured[name], name)}`);
    log.info(`heard ${length}ms — ${loopback}, ${microphone} -> ${heard?.source ?? 'nothing'}`);
    return heard;
  });
  return { audio, done };
}

/** Mono samples at 16 kHz, or null for what is no sound file. */
export function decodeAudioFile(bytes: Uint8Array): Promise<Float32Array | null> {
  try {
    ear.ensure();
  } catch (error) {
    log.error('could not open the decode window:', error);
    return Promise.resolve(null);
  }
  const id = `d${++lastId}`;
  const answer = waitFor(decodes, id, DECODE_MS, 'decode');
  pushWhenLoaded(ear.get(), 'song:decode', id, bytes);
  return answer;
}

export function closeEar(): void {
  ear.get()?.close();
}

function readCapture(value: unknown): SongCapture {
  const { pcm, level, track, error } = asRecord(value);
  return {
    pcm: pcm instanceof Float32Array ? pcm : new Float32Array(),
    level: typeof level === 'number' ? level : 0,
    ...((track === 'live' || track === 'muted' || track === 'ended') && { track }),
    ...(typeof error === 'string' && { error }),
  };
}

const isEar = (value: unknown): value is SongSource => value === 'loopback' || value === 'microphone';

export function registerEar(): void {
  listen('song:heard', (id, heard) => {
    const { loopback, microphone, ms } = asRecord(heard);
    captures.get(asString(id))?.({
      loopback: readCapture(loopback),
      microphone: readCapture(microphone),
      ms: typeof ms === 'number' ? ms : 0,
    });
  });
  listen('song:failed', (id, message) => {
    const finish = captures.get(asString(id));
    if (!finish) return;
    log.warn(`capture ${asString(id)} failed: ${asString(message)}`);
    finish(null);
  });
  listen('song:chunk', (id, source, samples) => {
    if (isEar(source)) buffers.get(asString(id))?.push(source, samples);
  });
  listen('song:decoded', (id, samples, error) => {
    const finish = decodes.get(asString(id));
    if (!finish) return;
    if (error) log.warn(`decode ${asString(id)} failed: ${asString(error)}`);
    finish(samples instanceof Float32Array && samples.length > 0 ? samples : null);
  });
}
