// Small events for diagnosing the product: errors by code, settings by name, edits by size, failed steps by tool.
import { bestEffort } from '../../../../shared/basics/attempt.ts';
import { asCount, asNumber, asStrings, isOneOf } from '../../../../shared/basics/records.ts';
import type { Timer } from '../../../../shared/basics/time.ts';
import type { EventPayload, EventType } from '../../../../shared/telemetry/event-schema.ts';
import { stepFailureCode, toolName, type StepFacts } from '../../../../shared/telemetry/step-failures.ts';
import { editDistance } from '../../../../shared/text/edit-distance.ts';
import { splitWords } from '../../../../shared/text/strings.ts';
import { classifyLogLine, ERROR_CATEGORIES, errorSlug, type ErrorCategory } from './log-patterns.ts';

const ERROR_CAP_PER_SESSION = 60;
const SETTINGS_COALESCE_MS = 10_000;
const FAILED_STEPS_PER_RUN = 20;
const MAX_SETTING_KEYS = 40;
const MAX_COUNTED_WORDS = 600;
const VERSION_CHARS = 20;
const SETTING_KEY = /^[A-Za-z]\w{0,47}$/;

type Sink = <Type extends EventType>(type: Type, payload: EventPayload<Type>) => void;

let sink: Sink | undefined;
let versionForErrors = '';
let isReadingLogLine = false;
let settingsTimer: Timer | undefined;
const errorCounts = new Map<string, number>();
const pendingKeys = new Set<string>();

const signal: Sink = (type, payload) => bestEffort(() => sink?.(type, payload));

export function setSignalSink(next: Sink | undefined): void {
  sink = next;
}

export function setSignalAppVersion(version: string): void {
  versionForErrors = /^\d+\.\d+\.\d+/.test(version) ? version.slice(0, VERSION_CHARS) : '';
}

export function noteError(category: ErrorCategory, givenCode: string | number, appVersion?: string): void {
  if (!isOneOf(category, ERROR_CATEGORIES)) return;
  const code = errorSlug(givenCode);
  const key = `${category} ${code}`;
  const count = errorCounts.get(key) ?? 0;
  if (count >= ERROR_CAP_PER_SESSION) return;
  errorCounts.set(key, count + 1);
  signal('error', { where: category, code, ...(appVersion && { appVersion }) });
}

export function noteLogLine(level: string, text: string): void {
  if (isReadingLogLine || !sink || !/^(?:WARN|ERROR)/.test(level)) return;
  // The sink may log a line of its own.
  isReadingLogLine = true;
  const found = classifyLogLine(text);
  if (found) noteError(found.category, found.code, versionForErrors);
  isReadingLogLine = false;
}

function settingKeys(values: unknown): string[] {
  const names = new Set(asStrings(values).filter((name) => SETTING_KEY.test(name)));
  return [...names].slice(0, MAX_SETTING_KEYS).sort();
}

function takePendingKeys(): string[] {
  clearTimeout(settingsTimer);
  settingsTimer = undefined;
  const keys = [...pendingKeys].sort().slice(0, MAX_SETTING_KEYS);
  pendingKeys.clear();
  return keys;
}

export function flushSettingsChanged(): void {
  const keys = takePendingKeys();
  if (keys.length > 0) signal('settings.changed', { keys });
}

/** A dragged slider changes its setting many times, so changes are gathered for a while. */
export function noteSettingsChanged(keys: readonly string[]): void {
  for (const key of settingKeys(keys)) pendingKeys.add(key);
  if (pendingKeys.size > 0) settingsTimer ??= setTimeout(flushSettingsChanged, SETTINGS_COALESCE_MS).unref();
}

const countedWords = (text: string) => splitWords(text).slice(0, MAX_COUNTED_WORDS);

function wordEditDistance(before: string, after: string): number {
  return editDistance(countedWords(before), countedWords(after));
}

function editCounts(before: string, after: string, learned = 0) {
  return {
    editDistance: wordEditDistance(before, after),
    wordsBefore: countedWords(before).length,
    wordsAfter: countedWords(after).length,
    learned: asCount(learned),
  };
}

/** `learned` is the number of rules that the edit taught. */
export function noteDictationEdited(before: string, after: string, learned = 0): void {
  const counts = editCounts(before, after, learned);
  if (counts.editDistance > 0) signal('dictation.edited', counts);
}

export function noteFailedSteps(runId: string, steps: readonly StepFacts[]): void {
  const failed = steps
    .map((step, index) => ({ step, index, tool: toolName(step.tool) }))
    .filter(({ step, tool }) => !step.ok && tool);
  for (const { step, index, tool } of failed.slice(0, FAILED_STEPS_PER_RUN))
    signal('agent.step', {
      runId,
      index,
      tool,
      ok: false,
      ms: Math.round(asNumber(step.ms)),
      code: stepFailureCode(step),
    });
}

/** @public Tests begin anew with it */
export function resetSignals(): void {
  errorCounts.clear();
  takePendingKeys();
}
