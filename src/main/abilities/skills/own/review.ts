// Sends the user's skills to the product's service for review, and says when it has taken one for everybody.
import type { SkillEntry, SkillStatus } from '../../../../shared/agent/skills/skill-entry.ts';
import type { UserSkill } from '../../../../shared/agent/skills/user-skill.ts';
import type { Unsubscribe } from '../../../../shared/basics/emitter.ts';
import { asNumber, asRecord, isRecord, toText } from '../../../../shared/basics/records.ts';
import { HOUR_MS, MINUTE_MS, SECOND_MS, within } from '../../../../shared/basics/time.ts';
import { call } from '../../../core/account/api-call.ts';
import { hasAgreed } from '../../../core/account/credentials.ts';
import { logger } from '../../../core/log/logger.ts';
import { jsonRequest } from '../../../core/net/answers.ts';
import { dataPath } from '../../../core/store/data-folder.ts';
import { isIncognito } from '../../../core/store/incognito.ts';
import { readStoredJson, writeStoredJson } from '../../../core/store/stored-json.ts';
import { userSkills } from './user-skills.ts';

const log = logger('skills');

const SUBMIT_TIMEOUT_MS = 15 * SECOND_MS;
const STATUS_TIMEOUT_MS = 10 * SECOND_MS;
/** How long the page waits to hear that a skill was sent. */
const PATIENCE_MS = 8 * SECOND_MS;
const FIRST_CHECK_MS = MINUTE_MS;
const CHECK_EVERY_MS = 6 * HOUR_MS;
const REFUSED = 400;

/** "refused" is final; after "later" the queue waits. */
export type SkillSender = (upload: SkillUpload) => Promise<'sent' | 'refused' | 'later'>;

interface SkillUpload extends SkillEntry {
  clientId: string;
  applies: string[];
}

async function sendToService(upload: SkillUpload): ReturnType<SkillSender> {
  if (!hasAgreed() || isIncognito()) return 'later';
  try {
    const { ok, status } = await call('/api/skills/submit', jsonRequest(upload), SUBMIT_TIMEOUT_MS);
    if (ok) return 'sent';
    return status === REFUSED ? 'refused' : 'later';
  } catch {
    return 'later';
  }
}

async function queued(): Promise<UserSkill[]> {
  const waiting = (await userSkills.list()).filter(({ source, uploaded }) => source === 'user' && !uploaded);
  return waiting.toSorted((first, second) => (first.createdAt < second.createdAt ? -1 : 1));
}

let flushing: Promise<number> | undefined;

async function flush(send: SkillSender): Promise<number> {
  let sent = 0;
  for (const skill of await queued()) {
    const { id, title, when, body, applies, origin = '' } = skill;
    const answer = await send({ clientId: id, title, when, body, applies, origin });
    if (answer === 'later') break;
    if (answer === 'sent') sent++;
    else log.info(`the server refused ${id}; kept for this machine's runs only`);
    try {
      await userSkills.markSent(skill);
    } catch (error) {
      log.warn('could not mark a skill as sent:', error);
      break;
    }
  }
  return sent;
}

/** Gives how many were sent. Whoever asks while it runs shares its result, so that none is sent twice. */
export function flushSkillQueue(send = sendToService): Promise<number> {
  flushing ??= flush(send).finally(() => (flushing = undefined));
  return flushing;
}

/** Rejects with a sentence for the user when the skill is not kept. */
export async function submitUserSkill(
  entry: Partial<Record<keyof SkillEntry, unknown>>,
  send?: SkillSender,
): Promise<{ added: true; sent: boolean }> {
  const { title, when, body, origin } = entry;
  await userSkills.add({
    title: toText(title),
    when: toText(when),
    body: toText(body),
    source: 'user',
    ...(origin ? { origin } : {}),
  });
  const sent = await within(PATIENCE_MS, flushSkillQueue(send), 0).catch(() => 0);
  return { added: true, sent: sent > 0 };
}

/** Null when it cannot be had. */
export async function skillStatus(): Promise<SkillStatus | null> {
  if (!hasAgreed()) return null;
  try {
    const waitingHere = (await queued()).length;
    const response = await call('/api/skills/mine', {}, STATUS_TIMEOUT_MS);
    if (!response.ok) return null;
    const { waiting, added, declined } = asRecord(await response.json());
    return {
      waiting: asNumber(waiting),
      added: asNumber(added),
      declined: asNumber(declined),
      queued: waitingHere,
    };
  } catch {
    return null;
  }
}

const seenFile = () => dataPath('skills', 'added-seen.json');

async function check(tellOfAdded: (count: number) => void): Promise<void> {
  const status = await skillStatus();
  if (!status) return;
  const { added } = status;
  const seen = asNumber(readStoredJson(seenFile(), isRecord)?.added);
  if (added !== seen) writeStoredJson(seenFile(), { added });
  if (added > seen) tellOfAdded(added - seen);
}

export function watchSkillStatus(tellOfAdded: (count: number) => void): Unsubscribe {
  const look = () => void check(tellOfAdded).catch(() => {});
  const first = setTimeout(look, FIRST_CHECK_MS).unref();
  const later = setInterval(look, CHECK_EVERY_MS).unref();
  return () => {
    clearTimeout(first);
    clearInterval(later);
  };
}
