// Channels of a dictation, its history and its routes.
import type { DictationStats, TranscriptEntry } from '../../data/transcript.ts';
import type { DeliveryResult } from '../../focus/delivery.ts';
import { type Sayable } from '../../language/said.ts';
import type { BarStatus, DictationPurpose } from '../../panels/bar.ts';
import type { LocalDownloadReply, LocalStatus } from '../../transcription/local-status.ts';
import type { ProvisionStatus } from '../../transcription/provision-status.ts';
import { call, signal, subscription } from '../member.ts';

export const recording = {
  stop: call(
    'recording:stop',
    'audio',
    'mimeType',
    'durationMs',
    'liveText',
    'sessionId',
    'finalIndex',
    'hardCut',
    'language',
    'samples',
  ).typed<
    [
      audio: Uint8Array,
      mimeType: string,
      durationMs: number,
      liveText?: string,
      sessionId?: string,
      finalIndex?: number,
      hardCut?: boolean,
      language?: string,
      samples?: Float32Array,
    ],
    TranscriptEntry | undefined
  >(),
  /** Here and in `stop`, `hardCut` describes the cut at which the piece began. */
  chunk: call(
    'recording:chunk',
    'sessionId',
    'index',
    'audio',
    'mimeType',
    'durationMs',
    'hardCut',
    'samples',
    'overlapMs',
    'speculative',
  ).typed<
    [
      sessionId: string,
      index: number,
      audio: Uint8Array,
      mimeType: string,
      durationMs: number,
      hardCut: boolean,
      samples?: Float32Array,
      overlapMs?: number,
      speculative?: boolean,
    ],
    boolean
  >(),
  /** The next part of the whole recording under way, of which a copy is kept on disk. */
  copy: call('recording:copy', 'sessionId', 'offset', 'audio', 'mimeType').typed<
    [sessionId: string, offset: number, audio: Uint8Array, mimeType: string]
  >(),
  live: call('recording:live', 'audio', 'mimeType').typed<[audio: Uint8Array, mimeType: string], string>(),
  cancel: call('recording:cancel').typed<[]>(),
  /** `request` is the latest that the bar has heard of. */
  setActive: call('recording:setActive', 'active', 'request').typed<[active: boolean, request?: number]>(),
  /** The recording is over, and will be handed in. */
  finished: call('recording:finished', 'request').typed<[request?: number]>(),
  pasteHeld: call('transcript:paste-held').typed<[], DeliveryResult>(),
  onPushStart: subscription('recording:push-start').typed<[purpose?: DictationPurpose, request?: number]>(),
  onPushStop: signal('recording:push-stop'),
  onCancel: signal('recording:cancel'),
  onReset: signal('recording:reset'),
  onHandsFreeStart: subscription('recording:hf-start').typed<[request?: number]>(),
  onHandsFreeUpgrade: signal('recording:hf-upgrade'),
  onHandsFreeStop: signal('recording:hf-stop'),
  onHandsFreeWarning: subscription('recording:hf-warning').typed<[text: string]>(),
  onPartial: subscription('transcript:partial').typed<[text: string]>(),
  onFinalizing: signal('transcript:finalizing'),
  /** `done` says what became of words that were not typed. */
  onFinal: subscription('transcript:final').typed<[text: string, done?: Sayable]>(),
  onNotice: subscription('transcript:notice').typed<[text: Sayable]>(),
  onStatus: subscription('transcript:status').typed<[status: BarStatus]>(),
  onLanguage: subscription('transcript:language').typed<[code: string]>(),
  onRecovered: subscription('transcript:recovered'),
  onInsertResult: subscription('transcript:insert-result').typed<[result: DeliveryResult]>(),
};

export const history = {
  /** Newest first, from that moment on. */
  list: call('history:list', 'since').typed<[since?: number], TranscriptEntry[]>(),
};

export const clipboard = {
  write: call('clipboard:write', 'text').typed<[text: string], boolean>(),
};

export const stats = {
  get: call('stats:get').typed<[], DictationStats>(),
};

export const local = {
  status: call('local:status').typed<[], LocalStatus>(),
  download: call('local:download', 'modelId').typed<[modelId?: string], LocalDownloadReply>(),
  provisionStatus: call('local:provision-status').typed<[], ProvisionStatus>(),
  startProvisioning: call('local:provision-start').typed<[], ProvisionStatus>(),
  onProvision: subscription('local:provision').typed<[status: ProvisionStatus]>(),
};

export const shortcuts = {
  capture: call('shortcuts:capture').typed<[], string | null>(),
};
