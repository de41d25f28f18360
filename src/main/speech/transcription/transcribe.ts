// The one entry through which a recording becomes text: in the cloud, on this computer, or by a race of the two.
import { Emitter } from '../../../shared/basics/emitter.ts';
import { abortError, errorMessage, isAbortError } from '../../../shared/basics/errors.ts';
import type { Settings } from '../../../shared/settings/settings.ts';
import { fastLocalModel, liveLocalModel } from '../../../shared/transcription/local-models.ts';
import { speechReachable } from '../../core/account/local-api/process.ts';
import { logger } from '../../core/log/logger.ts';
import { groqTranscription } from '../../core/routes/model-routes.ts';
import type { DictationClip, QuietEnds, TranscribeOptions, TranscribeResult } from './clip.ts';
import {
  cloudFailureCount,
  cloudIsOnTrial,
  noteCloudLatency,
  noteCloudOutcome,
  speechProviderMissing,
  SLOW_CLOUD_MS,
  standbyAfterMs,
} from './cloud/health.ts';
import { transcribeWithGroq } from './cloud/client.ts';
import { dictationSettings } from './language/language-pin.ts';
import { holdLocalDownloads } from './offline/download/holds.ts';
import { downloadedModels } from './offline/model-folder.ts';
import {
  loadedLocalModel,
  localLoading,
  localReady,
  readLocally,
  whenLocalReady,
} from './offline/recogniser.ts';
import { localCanStart, warmLocal } from './offline/service.ts';
import { withStandby } from './races.ts';
import { chooseRoute, type RouteChoice, shouldRescueLocally } from './route-choice.ts';
import { decodeRecording } from './slots.ts';

const log = logger('route');

const LOCAL_WARM_WAIT_MS = 20_000;

export type TranscribeSettings = Pick<Settings, 'transcription' | 'localModel' | 'language' | 'whisperModel'>;

interface Request {
  settings: TranscribeSettings;
  clip: DictationClip;
  signal: AbortSignal | undefined;
  options: TranscribeOptions | undefined;
  /** Undefined for a clip that cannot be transcribed on this computer. */
  samples: Float32Array | undefined;
  startedAt: number;
  /** The cloud has failed lately, so this computer has to be ready to take its place. */
  onTrial: boolean;
}

type Answer = Omit<TranscribeResult, 'ms'>;

const degradedChanges = new Emitter<[degraded: boolean]>();
let degraded = false;

/** Told true when transcription falls back to this computer, and false when that is over. */
export const onRouteDegraded = degradedChanges.on;

/** What the user set, else what the dictation has settled on. Null lets the offline recogniser choose. */
function pinnedLanguage({ settings, clip }: Request): string | null {
  const { languages, primary } = settings.language;
  const [first, ...others] = languages?.length ? languages : [primary];
  const settled = clip.sessionLanguageNow?.() || clip.sessionLanguage;
  return clip.forceLanguage || (others.length === 0 && first) || settled || null;
}

/** Neither a provider nor a model on this computer can transcribe. A provider that is not asked is none. */
export function hasNoRecogniser(): boolean {
  const staysHere = dictationSettings().transcription === 'local';
  return (staysHere || speechProviderMissing()) && !localCanStart();
}

function routeFor(settings: TranscribeSettings, hasSamples: boolean): RouteChoice {
  return chooseRoute({
    mode: settings.transcription,
    online: speechReachable(),
    localReady: hasSamples && localReady(),
    localLoading: hasSamples && !localReady() && localCanStart(),
    hasCloudKey: groqTranscription().key !== '',
    recentCloudFailures: cloudFailureCount(),
  });
}

/** Most microphones send only the recording, which is enough for a provider that answers. */
async function samplesOf(
  settings: TranscribeSettings,
  { pcm, audioBuffer }: DictationClip,
): Promise<Float32Array | undefined> {
  if (pcm?.length) return pcm;
  if (routeFor(settings, true).route === 'cloud' && !cloudIsOnTrial()) return undefined;
  return (await decodeRecording.current?.(audioBuffer)) ?? undefined;
}

async function waitForModel({ settings, signal }: Request): Promise<void> {
  if (!localLoading()) warmLocal(liveLocalModel(settings.localModel));
  if (await whenLocalReady(LOCAL_WARM_WAIT_MS, signal)) return;
  if (signal?.aborted) throw abortError();
  log.info(`the local model was not ready within ${LOCAL_WARM_WAIT_MS}ms`);
}

function listenLocally(request: Request, samples: Float32Array, signal: AbortSignal | undefined) {
  return readLocally(samples, () => pinnedLanguage(request), signal, request.clip.expected);
}

async function onThisComputer(request: Request, asFallback: boolean): Promise<Answer> {
  // Given no samples, Whisper would make something up.
  if (!request.samples) throw new Error('the local recogniser cannot read a clip that has no samples');
  const reading = await listenLocally(request, request.samples, request.signal);
  return { ...reading, route: 'local', degraded: asFallback };
}

/** A slow model neither races the cloud nor rescues it, but while the cloud is failing it is what there is. */
function mayRescue({ settings, samples, signal, onTrial }: Request): boolean {
  const ready = !!samples && (fastLocalModel(loadedLocalModel()) || (onTrial && localReady()));
  return shouldRescueLocally({ mode: settings.transcription, localReady: ready, aborted: !!signal?.aborted });
}

function raceTheCloud(request: Request, standbySamples: Float32Array | undefined): Promise<Answer> {
  const { settings, clip, signal, options } = request;
  const afterMs = clip.localStandbyMs ?? standbyAfterMs();
  const cloud = async (own: AbortSignal): Promise<Answer> => {
    // Only what the winner heard counts, and that is in the answer.
    const heard: Pick<Answer, 'language' | 'quiet'> = { language: '' };
    const listening = {
      ...clip,
      onLanguage: (code: string) => void (heard.language = code),
      onQuietEnds: (quiet: QuietEnds) => void (heard.quiet = quiet),
    };
    const text = await transcribeWithGroq(settings, listening, own, { ...options, hedge: true });
    return { text, ...heard, route: 'cloud', degraded: false };
  };
  const standby =
    standbySamples &&
    (async (own: AbortSignal): Promise<Answer> => ({
      ...(await listenLocally(request, standbySamples, own)),
      route: 'local',
      degraded: true,
    }));
  return withStandby(cloud, standby, {
    signal,
    afterMs,
    onStandby: (reason) =>
      log.info(
        reason === 'failed'
          ? 'cloud failed — transcribing here instead'
          : `the cloud has been silent for ${afterMs}ms — transcribing here alongside it`,
      ),
    onStandbyWon: () => log.info('this machine answered first'),
  });
}

async function throughTheCloud(request: Request): Promise<Answer> {
  const hasStandby = mayRescue(request);
  const releaseDownloads = holdLocalDownloads();
  try {
    const answer = await raceTheCloud(request, hasStandby ? request.samples : undefined);
    const elapsed = Date.now() - request.startedAt;
    const cloudWon = answer.route === 'cloud';
    noteCloudOutcome(cloudWon);
    noteCloudLatency(cloudWon ? elapsed : Math.max(SLOW_CLOUD_MS + 1, elapsed));
    return answer;
  } catch (error) {
    if (isAbortError(error)) throw error;
    noteCloudOutcome(false);
    // What is left to try is a model that became ready while the cloud was being asked.
    if (hasStandby || !mayRescue(request)) throw error;
    log.info(`cloud failed (${errorMessage(error)}) — transcribing here instead`);
    return await onThisComputer(request, true);
  } finally {
    releaseDownloads();
  }
}

async function answerTo(request: Request): Promise<Answer> {
  const choice = routeFor(request.settings, !!request.samples);
  if (choice.route === 'local') {
    log.info(`local — ${choice.why}`);
    if (choice.wait && request.samples) await waitForModel(request);
    // Whoever keeps their voice on this computer gets a failure rather than an upload.
    if (request.settings.transcription === 'local' || localReady())
      return onThisComputer(request, choice.degraded);
  }
  log.info(`cloud — ${choice.why}`);
  return throughTheCloud(request);
}

/** `signal` cancels everything that was started for the clip. `describeTranscribeFailure` words what this throws. */
export async function transcribe(
  settings: TranscribeSettings,
  clip: DictationClip,
  signal?: AbortSignal,
  options?: TranscribeOptions,
): Promise<TranscribeResult> {
  const startedAt = Date.now();
  const onTrial = cloudIsOnTrial();
  const samples = await samplesOf(settings, clip);
  const answer = await answerTo({ settings, clip, signal, options, samples, startedAt, onTrial });
  if (answer.language) {
    // A cloud answer is judged before it settles the dictation's language, and has told that itself.
    if (answer.route === 'local') clip.onSessionLanguage?.(answer.language);
    clip.onLanguage?.(answer.language);
  }
  if (answer.degraded !== degraded) {
    degraded = answer.degraded;
    degradedChanges.emit(degraded);
  }
  return { ...answer, ms: Date.now() - startedAt };
}

/** Warms the offline recogniser, unless nothing would use it. */
export function prepareLocal({ transcription, localModel }: TranscribeSettings): void {
  if (transcription === 'cloud') return;
  const cloudServes = transcription !== 'local' && groqTranscription().key !== '' && speechReachable();
  if (!cloudServes || downloadedModels().length > 0) warmLocal(liveLocalModel(localModel));
}
