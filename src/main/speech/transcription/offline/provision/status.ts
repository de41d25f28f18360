// The state of the offline set-up, as every window shows it.
import { Emitter } from '../../../../../shared/basics/emitter.ts';
import { clamp } from '../../../../../shared/basics/numbers.ts';
import type { ProvisionStatus } from '../../../../../shared/transcription/provision-status.ts';
import { broadcastAll } from '../../../../core/bridge/push.ts';

type State = ProvisionStatus['state'];

const GETTING_READY = 'Getting offline dictation ready…';
const LABELS: Record<State, string> = {
  idle: GETTING_READY,
  checking: GETTING_READY,
  downloading: 'Downloading offline dictation…',
  paused: 'Offline download paused while you dictate.',
  ready: 'Dictation works offline.',
  failed: 'The offline download did not finish. It will try again by itself.',
  'no-space': 'Not enough free space on this computer for offline dictation.',
};

const changes = new Emitter<[ProvisionStatus]>();
let status: ProvisionStatus = { state: 'idle', percent: null, label: LABELS.idle };

export const onProvisionStatus = changes.on;

export function provisionStatus(): ProvisionStatus {
  return status;
}

function provisionLabel(state: State, percent: number | null = null): string {
  if (state !== 'downloading' || percent === null) return LABELS[state];
  return `${LABELS.downloading} ${clamp(Math.round(percent), 0, 100)}%`;
}

export function publishStatus(state: State, percent: number | null = null): void {
  if (state === status.state && percent === status.percent) return;
  status = { state, percent, label: provisionLabel(state, percent) };
  changes.emit(status);
  broadcastAll('local:provision', status);
}
