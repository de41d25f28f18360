// The user's own skills: those that they wrote or imported, and those that the program learned.
import { countWords, rankUserSkills, userSkillBlock } from '../../../../shared/agent/skills/ranking.ts';
import {
  buildSkill,
  type SkillInput,
  USER_SKILL_LIMITS,
  type UserSkill,
} from '../../../../shared/agent/skills/user-skill.ts';
import { SaidError } from '../../../../shared/basics/failures.ts';
import { oneAtATime } from '../../../../shared/basics/in-turn.ts';
import { asString } from '../../../../shared/basics/records.ts';
import { said } from '../../../../shared/language/said.ts';
import { logger } from '../../../core/log/logger.ts';
import { pacer } from '../../../core/process/pacer.ts';
import { isIncognito } from '../../../core/store/incognito.ts';
import { skillsWorker } from '../worker.ts';
import { deleteSkillFile, hasSkillFile, readSkillFiles, writeSkill } from './skill-files.ts';

const log = logger('skills');

const SEARCH_RESULTS = 3;
/** Checking a longer text takes long enough to be felt. */
const LONG_BODY_CHARS = 256 * 1024;

interface Held {
  skills: Map<string, UserSkill>;
  /** Of every file that was there, so that none is overwritten. */
  ids: Set<string>;
}

let loading: Promise<Held> | undefined;
const inTurn = oneAtATime();

async function load(): Promise<Held> {
  const { skills, ids, isWhole } = await readSkillFiles();
  // The next use reads them again.
  if (!isWhole) loading = undefined;
  return { skills: new Map(skills.map((skill) => [skill.id, skill])), ids: new Set(ids) };
}

function held(): Promise<Held> {
  return (loading ??= load());
}

async function build(
  input: SkillInput,
  taken: ReadonlySet<string>,
  existing?: UserSkill,
): Promise<UserSkill> {
  const given = asString(input.body);
  if (given.length <= LONG_BODY_CHARS) {
    const result = buildSkill(input, taken, Date.now(), existing);
    if (!result.ok) throw new SaidError(result.error);
    return result.skill;
  }
  const request = { input, taken: [...taken], existing: existing ?? null };
  const result = await skillsWorker.ask('build', request);
  if (!result.ok) throw new SaidError(result.error);
  return { ...result.skill, body: result.changedBody ?? given };
}

const isSameSkill = (one: UserSkill, other: UserSkill) =>
  (['source', 'title', 'when', 'body'] as const).every((field) => one[field] === other[field]);

async function save(skill: UserSkill): Promise<UserSkill> {
  if (isIncognito()) throw new SaidError(said('This is not saved in Incognito.'));
  const { skills, ids } = await held();
  await writeSkill(skill);
  await countWords(skill, pacer());
  skills.set(skill.id, skill);
  ids.add(skill.id);
  return skill;
}

/** Failures are sentences for the user. */
export const userSkills = {
  async list(): Promise<UserSkill[]> {
    return [...(await held()).skills.values()];
  },

  async get(id: string): Promise<UserSkill | null> {
    return (await held()).skills.get(id) ?? null;
  },

  /** One that is there already, as when it is imported twice, is not added again. */
  add(input: SkillInput): Promise<UserSkill> {
    return inTurn(async () => {
      const { skills, ids } = await held();
      const skill = await build(input, ids);
      const known = skills.values().find((other) => isSameSkill(other, skill));
      if (known) return known;
      if (skills.size >= USER_SKILL_LIMITS.count)
        throw new SaidError(said('That is as many skills as this computer keeps.'));
      return save(skill);
    });
  },

  /** Only for a learned skill. */
  update(id: string, changes: SkillInput): Promise<UserSkill> {
    return inTurn(async () => {
      const { skills, ids } = await held();
      const before = skills.get(id);
      if (before?.source !== 'learned')
        throw new SaidError(said('Only a learned skill can be updated, and only by the learning.'));
      const { title, when, tags, body } = before;
      const isRenamed = changes.title !== undefined || changes.when !== undefined;
      const applies = changes.applies ?? (isRenamed ? [] : before.applies);
      return save(await build({ title, when, tags, body, ...changes, applies }, ids, before));
    });
  },

  /** False for a skill that is not there, or that the user wrote. */
  remove(id: string): Promise<boolean> {
    return inTurn(async () => {
      const { skills, ids } = await held();
      if (skills.get(id)?.source !== 'learned') return false;
      await deleteSkillFile(id);
      skills.delete(id);
      ids.delete(id);
      return true;
    });
  },

  /** Notes that the service has answered for a skill, whatever the answer. */
  markSent(skill: UserSkill): Promise<unknown> {
    return inTurn(() => save({ ...skill, uploaded: true }));
  },

  /** The prompt block of the skills that fit, or the empty text. */
  async forTask(task: string): Promise<string> {
    try {
      return userSkillBlock(await userSkills.list(), task);
    } catch (error) {
      log.warn("the user's skills could not be matched:", error);
      return '';
    }
  },

  /** Best first. */
  async search(query: string, count = SEARCH_RESULTS): Promise<UserSkill[]> {
    try {
      return rankUserSkills(await userSkills.list(), query, count);
    } catch {
      return [];
    }
  },

  /** Its file is gone. One that merely cannot be read now is not deleted. */
  async isDeleted(id: string): Promise<boolean> {
    return !(await held()).skills.has(id) && !hasSkillFile(id);
  },
};

export function forgetUserSkills(): void {
  loading = undefined;
}
