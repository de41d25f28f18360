// The sealed files of the user's skills. A skill can be as long as a book, so both ways are taken in small pieces.
import { type Dirent, existsSync } from 'node:fs';
import fs from 'node:fs/promises';
import { countWords } from '../../../../shared/agent/skills/ranking.ts';
import { parseStoredSkill, serialiseSkill } from '../../../../shared/agent/skills/markdown.ts';
import { USER_SKILL_ID, type UserSkill } from '../../../../shared/agent/skills/user-skill.ts';
import { SaidError } from '../../../../shared/basics/failures.ts';
import { said } from '../../../../shared/language/said.ts';
import { cutText } from '../../../../shared/text/cut.ts';
import { logger } from '../../../core/log/logger.ts';
import { pacer } from '../../../core/process/pacer.ts';
import { removePatiently } from '../../../core/store/atomic-file.ts';
import { dataPath } from '../../../core/store/data-folder.ts';
import { copyOf, copyStoredGently } from '../../../core/store/second-copy.ts';
import { canSealFiles, unsealGently, writeSealedGently } from '../../../core/store/sealed.ts';

const log = logger('skills');

const ENDING = '.skill';
const PIECE_CHARS = 65_536;

const skillFile = (id: string): string => dataPath('skills', id + ENDING);

/** A skill whose file is there and cannot be read just now is not gone. */
export const hasSkillFile = (id: string): boolean => existsSync(skillFile(id));

async function readSkill(name: string, pause: () => Promise<void> | undefined): Promise<UserSkill | null> {
  const file = dataPath('skills', name);
  const copy = () => fs.readFile(copyOf(file)).then(unsealGently, () => null);
  const content = (await unsealGently(await fs.readFile(file))) ?? (await copy());
  if (!content) return null;
  await pause();
  const text = content.toString('utf8');
  await pause();
  const skill = parseStoredSkill(text);
  return skill && skill.id + ENDING === name ? skill : null;
}

/** The skills that can be read, and the ids of all files that are there. Not whole while another program holds one. */
export async function readSkillFiles(): Promise<{ skills: UserSkill[]; ids: string[]; isWhole: boolean }> {
  const found: Dirent[] = await fs.readdir(dataPath('skills'), { withFileTypes: true }).catch(() => []);
  const names = found
    .filter((entry) => entry.isFile() && entry.name.endsWith(ENDING))
    .map(({ name }) => name);
  const pause = pacer();
  const skills: UserSkill[] = [];
  let isWhole = true;
  for (const name of names) {
    try {
      const skill = await readSkill(name, pause);
      if (!skill) continue;
      await countWords(skill, pause);
      skills.push(skill);
    } catch (error) {
      isWhole = false;
      log.warn(`${name} could not be read:`, error);
    }
  }
  return { skills, ids: names.map((name) => name.slice(0, -ENDING.length)), isWhole };
}

function* storedText({ body, ...skill }: UserSkill): Generator<string> {
  yield `${serialiseSkill({ ...skill, body: '' }).trimEnd()}\n`;
  for (let at = 0; at < body.length;) {
    const piece = cutText(body.slice(at, at + PIECE_CHARS + 1), PIECE_CHARS);
    yield piece;
    at += piece.length;
  }
  yield '\n';
}

/** Throws a sentence for the user. */
export async function writeSkill(skill: UserSkill): Promise<void> {
  if (!canSealFiles())
    throw new SaidError(said('This computer cannot store skills securely right now, so nothing was saved.'));
  if (!USER_SKILL_ID.test(skill.id)) throw new SaidError(said('That is not a skill id.'));
  const isSaved = await writeSealedGently(skillFile(skill.id), storedText(skill));
  if (!isSaved) throw new SaidError(said('The skill could not be saved on this computer.'));
  await copyStoredGently(skillFile(skill.id));
}

export async function deleteSkillFile(id: string): Promise<void> {
  removePatiently(skillFile(id));
}
