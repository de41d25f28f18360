// The hidden page that records the microphone and the call. It is told when to start and stop, and sends pieces back.
import type { AppWindow } from '../../../../platform/windows.ts';
import { platform } from '../../../../platform/current.ts';
import { Emitter } from '../../../../shared/basics/emitter.ts';
import { SECOND_MS, within } from '../../../../shared/basics/time.ts';
import { forwardRendererLogs } from '../../../core/windows/renderer-logs.ts';
import { pushWhenLoaded } from '../../../shell/panels/floating/floating-window.ts';

const CONFIRMATION_MS = 8 * SECOND_MS;

let recorder: AppWindow | undefined;
/** Stops that the page has not confirmed yet. It confirms each, once every piece is delivered. */
let openStops = 0;
const idle = new Emitter();

function settleStops(): void {
  openStops = 0;
  idle.emit();
}

function recorderWindow(onLost: (reason: string) => void): AppWindow {
  if (recorder && !recorder.isClosed()) return recorder;
  const created = platform().windows.create({
    name: 'recorder',
    kind: 'hidden',
    bounds: { width: 420, height: 260 },
    focusable: false,
  });
  forwardRendererLogs(created);
  function lost(reason: string): void {
    if (recorder !== created) return;
    destroyRecorderWindow();
    onLost(reason);
  }
  created.on('crashed', lost);
  created.on('load-failed', lost);
  created.on('closed', () => lost('the window was closed'));
  created.load({ route: '/recorder' });
  recorder = created;
  return created;
}

interface Capture {
  /** On the meeting's clock. */
  offsetMs: number;
  only?: 'microphone';
}

/** `onLost` hears of a page that is gone, and with it what it recorded since its last piece. */
export function startRecorder({ offsetMs, only }: Capture, onLost: (reason: string) => void): void {
  pushWhenLoaded(recorderWindow(onLost), 'meet:capture-start', offsetMs, ...(only ? [only] : []));
}

/** Does nothing when there is no recorder. */
export function stopRecorder(): void {
  if (!recorder) return;
  openStops++;
  pushWhenLoaded(recorder, 'meet:capture-stop');
}

export function recorderStopped(): void {
  openStops = Math.max(0, openStops - 1);
  if (openStops === 0) idle.emit();
}

/** Resolves once every piece has been delivered; with false when the page does not say so in time. */
export async function recorderFinished(): Promise<boolean> {
  if (openStops === 0) return true;
  const { promise, resolve } = Promise.withResolvers<boolean>();
  const unsubscribe = idle.on(() => resolve(true));
  return within(CONFIRMATION_MS, promise, false).finally(unsubscribe);
}

export function destroyRecorderWindow(): void {
  const target = recorder;
  recorder = undefined;
  settleStops();
  target?.close();
}
