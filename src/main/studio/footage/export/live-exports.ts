// The exports of edits that run now, and how each edit's last one went since the program began.
import type { Sayable } from '../../../../shared/language/said.ts';
import type { VideoJobStatus } from '../../../../shared/video/project.ts';

type LiveStatus = Partial<Omit<VideoJobStatus, 'state' | 'message'>> & {
  state: VideoJobStatus['state'] | 'idle';
  message: Sayable;
  outputPath?: string;
};

export interface LiveExport {
  id: string;
  status: LiveStatus;
}

const live = new Map<string, LiveExport>();
const running = new Map<string, AbortController>();

export function liveOf(id: string): LiveExport {
  const entry = live.get(id) ?? { id, status: { state: 'idle', message: '' } };
  live.set(id, entry);
  return entry;
}

/** True when there was one to stop. */
export function cancelExport(id: string): boolean {
  const controller = running.get(id);
  controller?.abort();
  return controller !== undefined;
}

/** Takes the place of an export of the same edit, which is stopped. */
export function enterExport(id: string): AbortController {
  cancelExport(id);
  const controller = new AbortController();
  running.set(id, controller);
  return controller;
}

/** False once another export has taken its place. */
export function isCurrent(id: string, controller: AbortController): boolean {
  return running.get(id) === controller;
}

export function leaveExport(id: string, controller: AbortController): void {
  if (isCurrent(id, controller)) running.delete(id);
}
