// What a "learn my job" recording holds. It leaves the computer, so every item is cleaned as it is captured.
import { clamp } from '../../basics/numbers.ts';
import {
  asList,
  asNumber,
  asRecord,
  asString,
  isFiniteNumber,
  isOneOf,
  toText,
} from '../../basics/records.ts';
import { cutText } from '../../text/cut.ts';
import { either } from '../../text/phrases.ts';

const MAX_CHARS = { app: 60, title: 160, role: 40, name: 80, brief: 4000, dataUrl: 140_000 };
/** Positions are thousandths of the display. */
const POSITION_SCALE = 1000;
const HIDDEN = '(private)';

const PRIVATE_WORDS = either(
  'inprivate|incognito|private browsing|1password|bitwarden|lastpass|keepass|dashlane',
  'bank|banking|banque|banco|paypal|instapay|wallet|credit card|password',
);
export const PRIVATE_TITLE = new RegExp(String.raw`\b${PRIVATE_WORDS}\b|بنك`, 'i');
const SENSITIVE_TARGET = /password|passcode|pin|otp|cvv|card number|iban|ssn|كلمة السر|كلمة المرور/i;
const JPEG_DATA_URL = /^data:image\/jpeg;base64,[A-Za-z0-9+/]+={0,2}$/;
const CONTROL_CHARACTERS = /[\u0000-\u0008\u000B\u000C\u000E-\u001F]/g;

/** The window in front at some moment. */
export interface WindowSample {
  at: number;
  app: string;
  title: string;
}

export interface TimelineEntry extends WindowSample {
  /** How long the window was in front. */
  ms: number;
}

export interface LearnActivity extends WindowSample {
  kind: 'click' | 'move' | 'scroll';
  button?: 1 | 2 | 3;
  target?: { role: string; name: string };
  x: number;
  y: number;
}

export interface LearnScreenshot extends WindowSample {
  dataUrl: string;
}

/** What the person says about the job before recording. */
export interface LearnBrief {
  job: string;
  references: string;
  situations: string;
}

export interface LearnEvidence {
  startedAt: number;
  endedAt: number;
  timeline: TimelineEntry[];
  narration: { at: number; text: string }[];
  activity: LearnActivity[];
  screenshots: LearnScreenshot[];
  brief: LearnBrief | null;
}

export function isPrivateLearnContext(app: string, title: string): boolean {
  return PRIVATE_TITLE.test(`${app} ${title}`);
}

/** Null for a private window. The whole title is tested: what gives a window away is often at its end. */
function publicWindow(app: string, title: string): { app: string; title: string } | null {
  if (isPrivateLearnContext(app, title)) return null;
  return { app: cutText(app.replace(/\.exe$/i, ''), MAX_CHARS.app), title: cutText(title, MAX_CHARS.title) };
}

export function cleanLearnBrief(value: unknown): LearnBrief | null {
  const written = asRecord(value);
  const clean = (key: keyof LearnBrief) =>
    cutText(asString(written[key]).replace(CONTROL_CHARACTERS, ' ').trim(), MAX_CHARS.brief);
  const brief = { job: clean('job'), references: clean('references'), situations: clean('situations') };
  return Object.values(brief).some(Boolean) ? brief : null;
}

function cleanTarget(value: unknown): LearnActivity['target'] {
  const target = asRecord(value);
  const role = toText(target.role)
    .replace(/[^\w -]/g, '')
    .slice(0, MAX_CHARS.role);
  const name = cutText(
    toText(target.name)
      .replace(/[\r\n\t]+/g, ' ')
      .trim(),
    MAX_CHARS.name,
  );
  if (!role && !name) return undefined;
  return { role, name: SENSITIVE_TARGET.test(`${role} ${name}`) ? '' : name };
}

const position = (value: unknown) => clamp(Math.round(asNumber(value)), 0, POSITION_SCALE);

export function cleanLearnActivity(value: unknown): LearnActivity | null {
  const event = asRecord(value);
  const { at, kind, button } = event;
  const place = publicWindow(toText(event.app), toText(event.title));
  if (!isFiniteNumber(at) || !isOneOf(kind, ['click', 'move', 'scroll']) || !place?.app) return null;
  const target = kind === 'click' ? cleanTarget(event.target) : undefined;
  return {
    at,
    kind,
    ...(kind === 'click' && isOneOf(button, [1, 2, 3]) && { button }),
    ...(target && { target }),
    x: position(event.x),
    y: position(event.y),
    ...place,
  };
}

export function cleanLearnScreenshot(value: unknown): LearnScreenshot | null {
  const shot = asRecord(value);
  const place = publicWindow(toText(shot.app), toText(shot.title));
  const dataUrl = asString(shot.dataUrl);
  const isSmallJpeg = dataUrl.length <= MAX_CHARS.dataUrl && JPEG_DATA_URL.test(dataUrl);
  return isFiniteNumber(shot.at) && place?.app && isSmallJpeg ? { at: shot.at, ...place, dataUrl } : null;
}

/** Adds `ms` in front of the sampled window to the timeline, in place. */
export function foldSample(timeline: TimelineEntry[], sample: WindowSample, ms: number): TimelineEntry[] {
  const { app, title } = publicWindow(sample.app, sample.title) ?? { app: HIDDEN, title: HIDDEN };
  const last = timeline.at(-1);
  if (last?.app === app && last.title === title) last.ms += ms;
  else timeline.push({ at: sample.at, app, title, ms });
  return timeline;
}

function without<Item>(items: readonly Item[], indexes: unknown): Item[] {
  const removed = new Set(asList(indexes));
  return items.filter((_, index) => !removed.has(index));
}

/** The evidence without the items, named by their indexes, that the person took out in the review. */
export function selectLearnEvidence(
  evidence: LearnEvidence,
  removed: Partial<Record<'timeline' | 'narration' | 'activity' | 'screenshots', unknown>> = {},
): LearnEvidence {
  return {
    ...evidence,
    timeline: without(evidence.timeline, removed.timeline),
    narration: without(evidence.narration, removed.narration),
    activity: without(evidence.activity, removed.activity),
    screenshots: without(evidence.screenshots, removed.screenshots),
  };
}
