// The wake word: a hidden window streams the microphone, a worker scores it, and real wakes are reported from here.
import { platform } from '../../../platform/current.ts';
import type { AppWindow } from '../../../platform/windows.ts';
import { Emitter } from '../../../shared/basics/emitter.ts';
import { Slot } from '../../../shared/basics/slot.ts';
import { concatFloat32 } from '../../../shared/basics/typed-arrays.ts';
import {
  DEFAULTS,
  WAKE_HOP_SAMPLES,
  WAKE_SAMPLE_RATE,
  type WakeOptions,
  type WakeStatus,
} from '../../../shared/wake/wake.ts';
import { logger } from '../../core/log/logger.ts';
import { forwardRendererLogs } from '../../core/windows/renderer-logs.ts';
import { DetectorProcess } from './detector-process.ts';
import type { ScoreMessage } from './detector/messages.ts';
import { modelsPresent } from './model-files.ts';
import { PhraseRing } from './phrase-audio.ts';
import { ScoreLog } from './score-log.ts';
import { SELF_TAIL_MS, SelfAudio } from './self-audio.ts';

const log = logger('wake');

const CAPTURE_WINDOW_SIZE = { width: 320, height: 200 };

interface Session {
  detector: DetectorProcess;
  captureWindow: AppWindow;
  ring: PhraseRing;
  scoreLog: ScoreLog;
  latest?: ScoreMessage;
  hears?: boolean;
  /** What has been said since the wake that opened the agent's microphone. */
  request?: Float32Array[];
}

/** A wake comes a little after the phrase, and whoever goes on speaking has begun by then. */
const REQUEST_LEAD_SAMPLES = 0.25 * WAKE_SAMPLE_RATE;
/** Two minutes, as long as the card records. */
const LONGEST_REQUEST_HOPS = (120 * WAKE_SAMPLE_RATE) / WAKE_HOP_SAMPLES;

const fired = new Emitter<[latestSound: () => Float32Array]>();
const stopped = new Emitter();
const selfAudio = new SelfAudio();
const reporters = new WeakSet<AppWindow>();
let options = DEFAULTS;
let counts = { fires: 0, answered: 0, selfWakes: 0 };
let session: Session | undefined;

/** Told of every wake that is not the program's own voice, with a way to the last few seconds of sound. */
export const onWakeWord = fired.on;

export const onWakeWordStopped = stopped.on;

/** Whether the program is speaking, also in the gaps between its clips. */
export const ownVoice = new Slot<() => boolean>('ownVoice');

function isHearingItself(): boolean {
  if (!selfAudio.audible() && ownVoice.current?.()) selfAudio.report(ownVoice, SELF_TAIL_MS);
  return selfAudio.audible();
}

function takeScore(message: ScoreMessage): void {
  if (!session) return;
  session.latest = message;
  session.scoreLog.note(message, options);
  if (!message.fired) return;
  const score = message.score.toFixed(6);
  if (isHearingItself()) {
    return log.info(
      `ignored — that was our own voice coming back through the microphone (score ${score}, ${++counts.selfWakes} so far)`,
    );
  }
  log.info(`heard it — score ${score} (wake #${++counts.fires})`);
  const { ring } = session;
  fired.emit(() => ring.snapshot());
}

function createCaptureWindow(): AppWindow {
  const created = platform().windows.create({ name: 'wake', kind: 'hidden', bounds: CAPTURE_WINDOW_SIZE });
  forwardRendererLogs(created);
  created.load({ route: '/wake' });
  return created;
}

export function startWakeWord(): void {
  if (session) return;
  const { ok, missing } = modelsPresent();
  if (!ok) return log.error(`not starting — missing model(s): ${missing.join(', ')}`);
  counts = { fires: 0, answered: 0, selfWakes: 0 };
  session = {
    detector: new DetectorProcess({ options: () => options, onScore: takeScore, onGaveUp: stopWakeWord }),
    captureWindow: createCaptureWindow(),
    ring: new PhraseRing(),
    scoreLog: new ScoreLog(),
  };
}

export function stopWakeWord(): void {
  if (!session) return;
  const { detector, captureWindow } = session;
  session = undefined;
  captureWindow.close();
  detector.stop();
  selfAudio.clear();
  log.info('stopped');
  stopped.emit();
}

export function setWakeWordEnabled(enabled: boolean): void {
  if (enabled) startWakeWord();
  else stopWakeWord();
}

export function isWakeWordRunning(): boolean {
  return session !== undefined;
}

export function setWakeWordOptions(changes: Partial<WakeOptions>): WakeOptions {
  options = { ...options, ...changes };
  session?.detector.post({ type: 'opts', opts: options });
  return options;
}

export function takeHop(hop: Float32Array): void {
  if (!session) return;
  // The page sends the first seconds of a microphone whether or not it is silent.
  session.hears = true;
  const { ring, detector, request } = session;
  ring.push(hop);
  if (request && request.length < LONGEST_REQUEST_HOPS) request.push(hop);
  detector.post({ type: 'hop', hop, live: true });
}

/** To be called once a wake was found to be the phrase, or opened nothing that could be in vain. */
export function noteAnswered(): void {
  counts.answered++;
}

/** To be called at a wake: keeps what is said from the end of the phrase on. */
export function recordRequest(): void {
  if (session) session.request = [session.ring.snapshot().slice(-REQUEST_LEAD_SAMPLES)];
}

/** Ends the recording, also for whoever has no use for it. */
export function takeRequest(): Float32Array | undefined {
  const request = session?.request;
  if (session) session.request = undefined;
  return request && concatFloat32(request);
}

/** A page says how much of the program's voice it has left to play. */
export function noteAudible(page: AppWindow | undefined, ms: number): void {
  selfAudio.report(page, ms);
  if (!page || reporters.has(page)) return;
  reporters.add(page);
  page.on('closed', () => selfAudio.forget(page));
}

export function wakeStatus(): WakeStatus {
  const { score = 0, level = 0, speech = false } = session?.latest ?? {};
  return {
    installed: isWakeWordRunning() || modelsPresent().ok,
    running: isWakeWordRunning(),
    hears: session?.hears === true,
    score,
    level,
    speech,
    ...counts,
    speakingNow: selfAudio.audible(),
    options,
  };
}
