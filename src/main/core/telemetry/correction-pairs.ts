// With dataset consent, an Arabic dictation that the user corrects becomes a training pair: the recording, and the
// text before and after. Recordings are held for a short while in case a correction follows.
import { randomUUID } from 'node:crypto';
import fs from 'node:fs';
import path from 'node:path';
import { asNumber, asRecord, asString, parseJson } from '../../../shared/basics/records.ts';
import { HOUR_MS } from '../../../shared/basics/time.ts';
import { scrubPii } from '../../../shared/telemetry/scrub-pii.ts';
import { logger } from '../log/logger.ts';
import { textOf } from '../store/file-facts.ts';
import { isIncognito, privacyScoped } from '../store/incognito.ts';
import { acceptedAudioType } from './outbox/audio-queue.ts';
import { isSettled, type send, type Verdict } from './outbox/connection.ts';
import { listFiles, outboxPath, orDropUnreadable, readQueued, remove, writeQueued } from './outbox/files.ts';

const log = logger('pairs');

const PAIR_LANGUAGES = ['ar'];
const HOLD_MAX = 20;
const HOLD_MS = 48 * HOUR_MS;
const SEND_MAX = 50;
const BASE_CHARS = 80;
const HELD = 'pairs-held';
const QUEUED = 'corrections';

interface HeldClip {
  mimeType: string;
  durationMs: number;
  language: string;
  at: number;
}

interface CorrectionPair {
  id: string;
  language: string;
  original: string;
  corrected: string;
  mimeType: string;
  durationMs: number;
  /** Base64. */
  audio: string;
}

let consentSupplier: (() => boolean) | undefined;

const hasConsent = () => consentSupplier?.() ?? false;
const baseOf = (transcriptId: string) => transcriptId.replace(/[^A-Za-z0-9-]/g, '').slice(0, BASE_CHARS);
const shortCode = (language: string | null | undefined) => (language ?? '').slice(0, 2).toLowerCase();

export function setPairConsent(supplier: typeof consentSupplier): void {
  consentSupplier = supplier;
}

function shouldCapturePair(
  consent: boolean,
  isHeld: boolean,
  language: string,
  before: string,
  after: string,
): boolean {
  const [original, corrected] = [before.trim(), after.trim()];
  const isCorrection = original !== '' && corrected !== '' && original !== corrected;
  return consent && isHeld && PAIR_LANGUAGES.includes(shortCode(language)) && isCorrection;
}

function heldAt(sideFile: string): number {
  return asNumber(asRecord(parseJson(textOf(sideFile))).at);
}

function pruneHeld(): void {
  const newestFirst = listFiles(outboxPath(HELD), '.json')
    .map((file) => ({ file, at: heldAt(file) }))
    .sort((first, second) => second.at - first.at);
  for (const [place, { file, at }] of newestFirst.entries()) {
    if (place < HOLD_MAX && Date.now() - at < HOLD_MS) continue;
    remove(outboxPath(HELD, `${path.basename(file, '.json')}.bin`));
    remove(file);
  }
}

export function holdClipForCorrection(
  transcriptId: string,
  recording: Uint8Array | null | undefined,
  givenType: string,
  durationMs: number | undefined,
  givenLanguage: string | null | undefined,
): void {
  try {
    const base = baseOf(transcriptId);
    const language = shortCode(givenLanguage);
    const mimeType = acceptedAudioType(givenType);
    if (isIncognito() || !hasConsent() || !PAIR_LANGUAGES.includes(language)) return;
    if (!mimeType || !recording?.length || !base) return;

    const clip: HeldClip = {
      mimeType,
      durationMs: Math.round(asNumber(durationMs)),
      language,
      at: Date.now(),
    };
    fs.mkdirSync(outboxPath(HELD), { recursive: true });
    fs.writeFileSync(outboxPath(HELD, `${base}.bin`), recording);
    fs.writeFileSync(outboxPath(HELD, `${base}.json`), JSON.stringify(clip));
    pruneHeld();
  } catch (error) {
    log.warn('could not keep the clip:', error);
  }
}

/** Whether a pair was queued. A later edit of the same transcript takes its place. */
export function captureCorrection(transcriptId: string, before: string, after: string): boolean {
  const base = baseOf(transcriptId);
  if (isIncognito() || !base || !hasConsent()) return false;
  try {
    const side = readQueued(outboxPath(HELD, `${base}.json`));
    const recording = readQueued(outboxPath(HELD, `${base}.bin`));
    if (!side || !recording) return false;
    const clip = asRecord(JSON.parse(side.toString('utf8')));
    const language = asString(clip.language);
    if (!shouldCapturePair(hasConsent(), true, language, before, after)) return false;

    const pair: CorrectionPair = {
      id: randomUUID(),
      language,
      original: scrubPii(before.trim()),
      corrected: scrubPii(after.trim()),
      mimeType: asString(clip.mimeType),
      durationMs: asNumber(clip.durationMs),
      audio: recording.toString('base64'),
    };
    writeQueued(outboxPath(QUEUED, `${base}.json`), JSON.stringify(pair));
    for (const file of listFiles(outboxPath(QUEUED), '.json').slice(0, -SEND_MAX)) remove(file);
    log.info(`a corrected ${language} dictation is queued for the dataset`);
    return true;
  } catch (error) {
    log.warn('could not queue the correction:', error);
    return false;
  }
}

export function discardPairs(): void {
  for (const folder of [HELD, QUEUED]) {
    try {
      remove(outboxPath(folder));
    } catch (error) {
      log.warn(`could not clear ${folder}:`, error);
    }
  }
}

export const drainCorrections = privacyScoped(async (sendFile: typeof send): Promise<Verdict> => {
  if (isIncognito()) return 'hold';
  for (const file of listFiles(outboxPath(QUEUED), '.json')) {
    if (!hasConsent()) remove(file);
    const pair = orDropUnreadable(file, readQueued);
    if (!pair) continue;
    const verdict = await sendFile('/api/corrections', pair, { 'content-type': 'application/json' });
    if (isIncognito()) return 'hold';
    if (!isSettled(verdict)) return verdict;
    // A second correction made during the upload has not been sent yet.
    if (readQueued(file)?.equals(pair)) remove(file);
  }
  return 'sent';
});
