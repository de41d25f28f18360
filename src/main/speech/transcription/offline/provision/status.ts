// The state of the offline set-up, as every window shows it.
import { isDeepStrictEqual } from 'node:util';
import { Emitter } from '../../../../../shared/basics/emitter.ts';
import { clamp } from '../../../../../shared/basics/numbers.ts';
import type { ProvisionStatus } from '../../../../../shared/transcription/provision-status.ts';
import { SYSTEM_TROUBLES } from '../../../../../shared/basics/plain-trouble.ts';
import type { Sayable } from '../../../../../shared/language/said.ts';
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

function publish(next: ProvisionStatus): void {
  if (isDeepStrictEqual(next, status)) return;
  status = next;
  changes.emit(status);
  broadcastAll('local:provision', status);
}

export function publishStatus(state: State, percent: number | null = null): void {
  publish({ state, percent, label: provisionLabel(state, percent) });
}

/** Dictation has what it needs by then. */
export function publishVoiceDownload(): void {
  publish({ state: 'downloading', percent: null, label: 'Downloading the voice…' });
}

/** It begins by itself once there is a connection. */
export function publishOffline(): void {
  publish({ state: 'idle', percent: null, label: LABELS.idle, why: SYSTEM_TROUBLES.offline });
}

/** Dictation needs no voice, so of one that is missing alone only its own reason is told. */
export function publishFailure(missing: 'model' | 'voice', why: Sayable): void {
  publish({ state: 'failed', percent: null, label: missing === 'model' ? LABELS.failed : '', why });
}
