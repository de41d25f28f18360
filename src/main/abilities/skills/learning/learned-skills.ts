// The user skills that the program wrote itself. The same job learned again makes a new version of its skill, and one
// that the user deleted is not learned again.
import type { UserSkill } from '../../../../shared/agent/skills/user-skill.ts';
import { errorMessage } from '../../../../shared/basics/errors.ts';
import { oneAtATime } from '../../../../shared/basics/in-turn.ts';
import { lowerFirst } from '../../../../shared/text/strings.ts';
import { tokenise } from '../../../agent/memory/facts/policy.ts';
import { shortId } from '../../../agent/loop/channels.ts';
import { logger } from '../../../core/log/logger.ts';
import { isIncognito } from '../../../core/store/incognito.ts';
import { userSkills } from '../own/user-skills.ts';
import { overlap } from '../../../../shared/text/word-sets.ts';
import { changeLearned, learned, type MadeSkill, withMarks } from './learned-file.ts';
import { shareable } from './shareable.ts';
import { skillBody, type SkillDraft } from './skill-draft.ts';

const log = logger('learned');

const SAME_JOB = 0.7;
const MAX_MADE = 300;
const TASK_CHARS = 300;
const MIN_TASK_WORDS = 2;
const JOB_MARK = 't:';
const PLACEHOLDERS_AND_DASHES = /\[(?:email|number|token|secret)\]|[-_]+/gi;
const SKILL_ID = /^[a-z0-9][a-z0-9._-]{1,63}$/i;

const jobWords = (job: string) => new Set(tokenise(job.replace(PLACEHOLDERS_AND_DASHES, ' ')));

const jobScore = (first: string, second: string) => overlap(jobWords(first), jobWords(second));
const isSameJob = (first: string, second: string) => jobScore(first, second) >= SAME_JOB;

const marksJob = (mark: string, job: string) =>
  mark.startsWith(JOB_MARK) && isSameJob(mark.slice(JOB_MARK.length), job);

/** Notes which skills the user has deleted since the last time. */
async function settleDeleted(): Promise<void> {
  const { made } = learned();
  const areDeleted = await Promise.all(made.map(({ id }) => userSkills.isDeleted(id)));
  const deleted = made.filter((_, index) => areDeleted[index]);
  if (deleted.length === 0) return;
  changeLearned({
    made: made.filter((each) => !deleted.includes(each)),
    forgotten: withMarks(
      deleted.map(({ task }) => JOB_MARK + task),
      learned().forgotten,
    ),
  });
}

export interface LearnedSkill {
  skill: UserSkill;
  created: boolean;
  version: number;
}

async function store(draft: SkillDraft): Promise<LearnedSkill | null> {
  await settleDeleted();
  const { made, forgotten } = learned();
  if (forgotten.some((mark) => marksJob(mark, draft.task))) return null;
  const { task, runId, at } = draft;
  const before = made.find((each) => isSameJob(each.task, task));
  const version = (before?.version ?? 0) + 1;
  const body = skillBody(draft, version);
  const skill = before
    ? await userSkills.update(before.id, { body })
    : await userSkills.add({
        title: draft.title,
        when: `When I ask to ${lowerFirst(draft.title)}`,
        body,
        source: 'learned',
        origin: `run ${shortId(runId)}`,
      });
  const entry: MadeSkill = { id: skill.id, task, version, runId, at };
  changeLearned({
    made: before
      ? learned().made.map((each) => (each.id === before.id ? entry : each))
      : [entry, ...learned().made].slice(0, MAX_MADE),
  });
  return { skill, created: !before, version };
}

const inTurn = oneAtATime();

export async function learnSkill(draft: SkillDraft): Promise<LearnedSkill | null> {
  if (isIncognito()) return null;
  try {
    return await inTurn(() => store(draft));
  } catch (error) {
    log.warn(`could not store a learned skill: ${errorMessage(error)}`);
    return null;
  }
}

/** Follows a skill that the user saved from a session in which they showed a job. */
export function rememberLearnedSkill(skill: UserSkill | null, when: string, now = new Date()): boolean {
  const job = shareable(when, TASK_CHARS);
  const isFollowed = skill?.source === 'learned' && SKILL_ID.test(skill.id);
  if (isIncognito() || !isFollowed || tokenise(job).length < MIN_TASK_WORDS) return false;
  const { made, forgotten } = learned();
  const version = made.find(({ id }) => id === skill.id)?.version ?? 1;
  const entry = { id: skill.id, task: job, version, runId: 'learn-session', at: now.toISOString() };
  changeLearned({
    made: [entry, ...made.filter(({ id }) => id !== skill.id)].slice(0, MAX_MADE),
    forgotten: forgotten.filter((mark) => !marksJob(mark, job)),
  });
  return true;
}

export async function userSkillFits(task: string): Promise<boolean> {
  return (await userSkills.forTask(task)) !== '';
}
