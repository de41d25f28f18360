// The stopped session until it is sent or deleted, and then the procedures that came of it.
import { randomUUID } from 'node:crypto';
import { type LearnEvidence, selectLearnEvidence } from '../../../shared/agent/skills/learn-evidence.ts';
import { SHOWN_JOB } from '../../../shared/agent/skills/user-skill.ts';
import type {
  ProcedureDraft,
  SavedProcedure,
  SentReview,
} from '../../../shared/agent/skills/learn-session.ts';
import type { OkResult } from '../../../shared/basics/errors.ts';
import { sentenceOf } from '../../../shared/basics/failures.ts';
import { asList, asRecord, asString, asStrings, isRecord, toText } from '../../../shared/basics/records.ts';
import { MINUTE_MS } from '../../../shared/basics/time.ts';
import { said, type Sayable, sentenceIn } from '../../../shared/language/said.ts';
import { cutText } from '../../../shared/text/cut.ts';
import { counted } from '../../../shared/text/strings.ts';
import { rememberLearnedSkill } from '../../abilities/skills/learning/learned-skills.ts';
import { userSkills } from '../../abilities/skills/own/user-skills.ts';
import { startRun } from '../../agent/runs/start/start-run.ts';
import { call } from '../../core/account/api-call.ts';
import { logger } from '../../core/log/logger.ts';
import { jsonRequest, readAnswer } from '../../core/net/answers.ts';
import { wordedBy } from '../../core/store/interface-words.ts';
import { upsertTask } from '../../work/routines/routine-list.ts';
import { isReviewing, publishLearnState, session } from './recording.ts';

const log = logger('learn');

const MAX_DRAFTS = 5;
const TIMEOUT_MS = 3 * MINUTE_MS;
const TIME_OF_DAY = /^(?:[01]\d|2[0-3]):[0-5]\d$/;
const LIMITS = { title: 90, name: 120 };

const refused = (message: Sayable) => ({ ok: false, message });

/** What the user reads of a procedure on the card and on the Scheduled page. */
const inWords = wordedBy({
  'Learned plan: {title}': 'خطة متعلَّمة: {title}',
  'Do the job "{title}" the way I showed you, step by step. If anything is unclear or different from what I showed, stop and ask me.':
    'أنجز العمل «{title}» كما أريتك، خطوة بخطوة. إن كان شيء غير واضح أو مختلفًا عما أريتك، فتوقف واسألني.',
  'Use my private learned skill “{title}”. Follow its steps, verify the result, and report the files made, evidence, uncertainty and any failures.':
    'استخدم مهارتي الخاصة المتعلَّمة «{title}». اتبع خطواتها، وتحقق من النتيجة، وأخبرني بالملفات التي أُنشئت، وبالأدلة، وبما هو غير مؤكد، وبأي إخفاق.',
});

function inOneLine(title: string): string {
  return cutText(title.replace(/[\r\n\t]+/g, ' ').trim(), LIMITS.title);
}

function readDraft({ title, when, applies, body }: Record<string, unknown>): ProcedureDraft {
  return { title: toText(title), when: toText(when), applies: asStrings(applies), body: toText(body) };
}

function sentCounts({ timeline, narration, activity, screenshots }: LearnEvidence): string {
  return [
    counted(timeline.length, 'stretch', 'stretches'),
    counted(narration.length, 'narration line'),
    counted(activity.length, 'pointer event'),
    counted(screenshots.length, 'screenshot'),
  ].join(', ');
}

/** `removed` names, by their positions, what the user took out. A session that could not be sent stays. */
export async function sendLearnReview(removed: Record<string, unknown>): Promise<SentReview> {
  const { stopped } = session;
  if (!stopped) return refused('There is no session waiting for review.');
  const evidence = selectLearnEvidence(stopped, removed);
  let response: Response;
  try {
    response = await call('/api/learn', jsonRequest(evidence), TIMEOUT_MS);
  } catch {
    return refused('Dorvane could not reach its server. The session was not sent.');
  }
  const answer = await readAnswer(response);
  if (!response.ok) {
    return refused(sentenceIn(answer) || 'The session could not be processed. Try again later.');
  }
  log.info(`reviewed evidence processed: ${sentCounts(evidence)}`);
  const drafts = asList(answer.skills).filter(isRecord).slice(0, MAX_DRAFTS).map(readDraft);
  // It may have been deleted while it was on its way.
  if (session.stopped === stopped) {
    session.stopped = null;
    session.drafts = drafts.length > 0 ? drafts : null;
    publishLearnState();
  }
  return {
    ok: true,
    message:
      drafts.length > 0
        ? 'Review each procedure. Save only the ones you recognize and want Dorvane to use.'
        : 'Dorvane could not identify a repeatable procedure from this session. Add narration and record another pass if needed.',
    skills: drafts,
  };
}

export function discardLearnReview(): void {
  if (!isReviewing()) return;
  session.stopped = null;
  session.drafts = null;
  publishLearnState();
}

export function dismissLearnDrafts(): void {
  session.drafts = null;
  publishLearnState();
}

/** Keeps a procedure that the user recognised as a skill of this computer. */
export async function saveProcedure(draft: unknown): Promise<SavedProcedure> {
  const { title, when, applies, body } = asRecord(draft);
  try {
    const skill = await userSkills.add({
      title: toText(title),
      when: toText(when),
      body: toText(body),
      applies: asStrings(applies),
      source: 'learned',
      origin: SHOWN_JOB,
    });
    rememberLearnedSkill(skill, toText(when) || skill.title);
    return {
      ok: true,
      message: said('Saved privately as {title}.', { title: skill.title }),
      skillId: skill.id,
    };
  } catch (error) {
    return refused(sentenceOf(error) || 'The skill could not be saved.');
  }
}

/** The task is our own sentence around a title that a model wrote, so that it is nobody's leave for anything. */
export function practiseProcedure(title: string): void {
  startRun(
    inWords(
      'Do the job "{title}" the way I showed you, step by step. If anything is unclear or different from what I showed, stop and ask me.',
      { title: inOneLine(title) },
    ),
    { approval: 'every', wordsGrantNothing: true },
    { trigger: 'typed' },
  ).catch((error: unknown) => log.error('practising a procedure failed:', error));
}

/** Makes a daily routine of a learned skill. It asks before each change, as nobody has watched it yet. */
export async function scheduleProcedure(plan: unknown): Promise<OkResult<Sayable>> {
  const { skillId, time } = asRecord(plan);
  const skill = await userSkills.get(asString(skillId));
  if (skill?.source !== 'learned') return refused('Save the private skill before scheduling it.');
  const startTime = asString(time);
  if (!TIME_OF_DAY.test(startTime)) return refused('Choose a valid local start time.');
  const title = inOneLine(skill.title);
  const id = randomUUID();
  const routines = upsertTask({
    id,
    name: cutText(inWords('Learned plan: {title}', { title }), LIMITS.name),
    instruction: inWords(
      'Use my private learned skill “{title}”. Follow its steps, verify the result, and report the files made, evidence, uncertainty and any failures.',
      { title },
    ),
    schedule: { kind: 'daily', time: startTime },
    unattended: true,
    enabled: true,
    approvalMode: 'every',
    createdAt: new Date().toISOString(),
  });
  // Nothing is stored in incognito.
  if (!routines.some((routine) => routine.id === id))
    return refused('The daily plan could not be scheduled.');
  return {
    ok: true,
    message: said('Daily plan saved for {time}. It will ask before each action that changes anything.', {
      time: startTime,
    }),
  };
}
