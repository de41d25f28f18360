// Rings an alarm until the user stops it: a window over everything, a display that stays on, and speakers that can be
// heard. Alarms that come due meanwhile wait for their turn.
import { platform } from '../../../../platform/current.ts';
import type { AppWindow } from '../../../../platform/windows.ts';
import { orElse } from '../../../../shared/basics/attempt.ts';
import type { Unsubscribe } from '../../../../shared/basics/emitter.ts';
import { MINUTE_MS } from '../../../../shared/basics/time.ts';
import type { Rect } from '../../../../shared/geometry/rect.ts';
import type { RingingAlarm } from '../../../../shared/notes/reminder.ts';
import { cursorPosition } from '../../../abilities/desktop/pointer/coordinates.ts';
import { moveTo } from '../../../abilities/desktop/pointer/cursor.ts';
import { push } from '../../../core/bridge/push.ts';
import { logger } from '../../../core/log/logger.ts';
import { outsidePrivacyScope } from '../../../core/store/incognito.ts';
import { wordedBy } from '../../../core/store/interface-words.ts';
import { forwardRendererLogs } from '../../../core/windows/renderer-logs.ts';
import { reloadAfterCrashes } from '../../../shell/panels/floating/crash-reload.ts';
import { settleAlarm } from '../store/reminders.ts';
import { boostAlarmVolume, restoreAlarmVolume } from './volume.ts';

const log = logger('alarm');
const inWords = wordedBy({ 'Dorvane alarm': 'منبّه Dorvane' });

const GRAPHITE = '#1d2023';
const ALARM_PAGE = { route: '/alarm' };

let ringing: RingingAlarm | undefined;
let waiting: RingingAlarm[] = [];
let window: AppWindow | undefined;
let releaseDisplay: Unsubscribe | undefined;

export function alarmIsRinging(): boolean {
  return ringing !== undefined;
}

export function ringingAlarm(): RingingAlarm | null {
  return ringing ?? null;
}

function activeDisplay(): Rect {
  const { screen } = platform();
  return orElse(() => screen.displayNearest(screen.pointer()), screen.primaryDisplay()).bounds;
}

/** A display that has gone dark wakes when the pointer moves. */
async function nudgePointer(): Promise<void> {
  const { x, y } = cursorPosition();
  await moveTo({ x: x + 1, y });
  await moveTo({ x, y });
}

function wakeDisplay(): void {
  try {
    releaseDisplay ??= platform().power.keepDisplayOn();
  } catch (error) {
    log.warn('could not hold the display on:', error);
  }
  nudgePointer().catch((error: unknown) =>
    log.warn('could not nudge the pointer to wake the display:', error),
  );
}

function openWindow(): AppWindow {
  const created = platform().windows.create({
    name: 'alarm',
    kind: 'alert',
    title: inWords('Dorvane alarm'),
    backgroundColor: GRAPHITE,
    bounds: activeDisplay(),
  });
  created.showOnAllDesktops?.();
  forwardRendererLogs(created);
  // Whatever becomes of its page, an alarm must be seen.
  for (const event of ['painted', 'loaded', 'load-failed'] as const)
    created.on(event, () => created === window && !created.isVisible() && created.demandAttention());
  // It is closed by `stopAlarm` alone. Should the page engine end, another window takes its place.
  created.on('closed', () => {
    if (window === created) window = openWindow();
  });
  reloadAfterCrashes(created, ALARM_PAGE);
  created.load(ALARM_PAGE);
  return created;
}

function closeWindow(): void {
  const closing = window;
  window = undefined;
  closing?.close();
  releaseDisplay?.();
  releaseDisplay = undefined;
}

function ring(alarm: RingingAlarm): void {
  ringing = alarm;
  const late = alarm.lateMs > 0 ? ` — ${Math.round(alarm.lateMs / MINUTE_MS)} min late` : '';
  log.info(`ringing ${alarm.id}${late}`);
  wakeDisplay();
  void boostAlarmVolume();
  if (!window) {
    window = openWindow();
    return;
  }
  push(window, 'alarm:ring', alarm);
  window.setBounds(activeDisplay());
  window.demandAttention();
}

export function ringAlarm(alarm: RingingAlarm): void {
  if (ringing?.id === alarm.id) window?.demandAttention();
  else if (!ringing) outsidePrivacyScope(() => ring(alarm));
  else if (!waiting.some(({ id }) => id === alarm.id)) waiting.push(alarm);
}

/** False when none rings. Until then it rings beside whatever the person writes. */
export function giveAlarmKeyboard(): boolean {
  if (ringing) window?.bringForward();
  return ringing !== undefined;
}

/** Above 0 minutes it rings again after them. `report: false` is for an alarm that is about to be deleted. */
export function stopAlarm(minutes = 0, { report = true } = {}): void {
  const stopped = ringing;
  ringing = undefined;
  closeWindow();
  if (stopped && report) settleAlarm(stopped.id, minutes);
  const next = waiting.shift();
  if (next) outsidePrivacyScope(() => ring(next));
  else void restoreAlarmVolume();
}

/** An alarm that was cancelled before its turn came. */
export function forgetWaitingAlarm(id: string): void {
  waiting = waiting.filter((alarm) => alarm.id !== id);
}

export function duckAlarm(isRecording: boolean): void {
  if (ringing) push(window, 'alarm:duck', isRecording);
}

/** Silences everything at once, for the quit. Resolves when the volume is as it was. */
export function closeAlarmWindow(): Promise<void> {
  ringing = undefined;
  waiting = [];
  closeWindow();
  return restoreAlarmVolume();
}
