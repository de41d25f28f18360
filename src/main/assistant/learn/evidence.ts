// What is noted while a job is shown: the windows in front, sparse pointer events, and what the user says. No keystrokes.
import { platform } from '../../../platform/current.ts';
import {
  cleanLearnActivity,
  foldSample,
  isPrivateLearnContext,
} from '../../../shared/agent/skills/learn-evidence.ts';
import { SECOND_MS } from '../../../shared/basics/time.ts';
import type { Point } from '../../../shared/geometry/rect.ts';
import { cutText } from '../../../shared/text/cut.ts';
import { getPointerTarget, type PointerTarget } from '../../core/win32/controls.ts';
import { isGoing, publishLearnState, type Recording, session, windowInFront } from './recording.ts';
import { captureLearnScreenshot, queueScreenshot } from './screenshots.ts';

export const SAMPLE_MS = 4 * SECOND_MS;
const MAX_ACTIVITY = 5000;
const MOVE_EVERY_MS = 750;
const TARGET_TIMEOUT_MS = 800;
const NARRATION_CHARS = 1000;
/** Of a display, from one edge to the other. */
const SCALE = 1000;

let lastSampleAt: number | null = null;
let lastFront = '';
let lastMoveAt = 0;

export function resetEvidence(): void {
  lastSampleAt = null;
  lastFront = '';
  lastMoveAt = 0;
}

/** The next sample counts as a first one. */
export function beginStretch(): void {
  lastSampleAt = null;
}

export async function sampleWindow(recording: Recording): Promise<void> {
  const now = Date.now();
  const ms = lastSampleAt === null ? SAMPLE_MS : Math.min(now - lastSampleAt, 3 * SAMPLE_MS);
  lastSampleAt = now;
  const front = await windowInFront();
  if (!front || !isGoing(recording)) return;
  const before = recording.timeline.length;
  foldSample(recording.timeline, { at: now, app: front.process, title: front.title }, ms);
  if (recording.timeline.length !== before) publishLearnState();
  const key = `${front.process.toLowerCase()}\n${front.title}`;
  if (key !== lastFront) void captureLearnScreenshot();
  lastFront = key;
}

function positionOf(at: Point): Point {
  const { screen } = platform();
  const point = screen.toLogical(at);
  const { x, y, width, height } = screen.displayNearest(point).bounds;
  const share = (offset: number, length: number) => (length > 1 ? (offset / (length - 1)) * SCALE : 0);
  return { x: share(point.x - x, width), y: share(point.y - y, height) };
}

/** The innermost control that has a name, else the outermost. */
function clickedControl({ chain }: PointerTarget) {
  const control = chain.find(({ name }) => name.trim()) ?? chain.at(-1);
  return control && { role: control.role.replace(/^ControlType\./, ''), name: control.name };
}

async function keepPointer(
  recording: Recording,
  kind: 'click' | 'move',
  at: Point,
  button: unknown,
): Promise<void> {
  const now = Date.now();
  const place = positionOf(at);
  const [front, control] = await Promise.all([
    windowInFront(),
    kind === 'click' ? getPointerTarget(at, TARGET_TIMEOUT_MS).catch(() => null) : null,
  ]);
  if (!front || !isGoing(recording) || recording.activity.length >= MAX_ACTIVITY) return;
  const event = cleanLearnActivity({
    at: now,
    kind,
    button,
    target: control && clickedControl(control),
    ...place,
    app: front.process,
    title: front.title,
  });
  if (!event) return;
  recording.activity.push(event);
  if (kind === 'click') queueScreenshot();
}

/** `at` is in physical pixels, as the hook gives it. */
export function noteLearnPointer(kind: 'click' | 'move', at: Point, button?: unknown): void {
  const { recording } = session;
  if (!recording || !isGoing(recording) || !Number.isFinite(at.x) || !Number.isFinite(at.y)) return;
  if (kind === 'move') {
    if (Date.now() - lastMoveAt < MOVE_EVERY_MS) return;
    lastMoveAt = Date.now();
  }
  if (recording.activity.length < MAX_ACTIVITY) void keepPointer(recording, kind, at, button);
}

export function noteLearnNarration(text: string): void {
  const { recording } = session;
  const said = text.trim();
  if (!recording || !isGoing(recording) || !said) return;
  const at = Date.now();
  void windowInFront().then((front) => {
    if (!front || !isGoing(recording) || isPrivateLearnContext(front.process, front.title)) return;
    recording.narration.push({ at, text: cutText(said, NARRATION_CHARS) });
  });
}

/** A line of the live transcript. What was said during a pause stays out, however late it was written down. */
export function noteHeard(recording: Recording, line: string, saidAt: number): void {
  const wasPaused = recording.pauses.some(({ from, to }) => from <= saidAt && saidAt <= to);
  if (isGoing(recording) && !wasPaused)
    recording.narration.push({ at: Date.now(), text: cutText(line, NARRATION_CHARS) });
}
