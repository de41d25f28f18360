// Channels of a dictation, its history and its routes.
import type { DictationStats, TranscriptEntry } from '../../data/transcript.ts';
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
  ),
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
  ),
  live: call('recording:live', 'audio', 'mimeType'),
  cancel: call('recording:cancel'),
  setActive: call('recording:setActive', 'active'),
  pasteHeld: call('transcript:paste-held'),
  onPushStart: signal('recording:push-start'),
  onPushStop: signal('recording:push-stop'),
  onCancel: signal('recording:cancel'),
  onReset: signal('recording:reset'),
  onHandsFreeStart: signal('recording:hf-start'),
  onHandsFreeUpgrade: signal('recording:hf-upgrade'),
  onHandsFreeStop: signal('recording:hf-stop'),
  onHandsFreeWarning: subscription('recording:hf-warning'),
  onPartial: subscription('transcript:partial'),
  onFinalizing: signal('transcript:finalizing'),
  onFinal: subscription('transcript:final'),
  onNotice: subscription('transcript:notice'),
  onStatus: subscription('transcript:status'),
  onLanguage: subscription('transcript:language'),
  onRecovered: subscription('transcript:recovered'),
  onInsertResult: subscription('transcript:insert-result'),
};

export const history = {
  list: call('history:list').typed<[], TranscriptEntry[]>(),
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
