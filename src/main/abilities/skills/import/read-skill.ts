// Reads the bytes of a file or of a download as a skill. The refusals are for the user.
import { parseSkillMarkdown } from '../../../../shared/agent/skills/markdown.ts';
import type { SkillEntry } from '../../../../shared/agent/skills/skill-entry.ts';
import { USER_SKILL_LIMITS } from '../../../../shared/agent/skills/user-skill.ts';
import { orElse } from '../../../../shared/basics/attempt.ts';
import { SaidError } from '../../../../shared/basics/failures.ts';
import { type Said, said } from '../../../../shared/language/said.ts';
import { packageToMarkdown } from './package-markdown.ts';

export const PACKAGE_ENDING = /\.(?:skill|zip)$/i;

export function tooBig(limit: number): Said {
  return said('That file is too big for a skill (the limit is {mb} MB).', { mb: limit / 1024 ** 2 });
}

function parsed(markdown: string, fileName: string, origin: string): SkillEntry {
  const reading = parseSkillMarkdown(markdown, fileName);
  if (!reading.ok) throw new SaidError(reading.error);
  const { title, when, body } = reading.skill;
  return { title, when, body, origin };
}

export function readSkillPackage({ bytes, fileName }: { bytes: Uint8Array; fileName: string }): SkillEntry {
  if (bytes.length === 0) throw new SaidError(said('There is nothing in it.'));
  if (bytes.length > USER_SKILL_LIMITS.packageBytes)
    throw new SaidError(tooBig(USER_SKILL_LIMITS.packageBytes));
  const { markdown, skillFile } = packageToMarkdown(
    Buffer.from(bytes.buffer, bytes.byteOffset, bytes.byteLength),
  );
  const folder = skillFile.split('/').at(-2);
  return parsed(markdown, folder ?? fileName.replace(PACKAGE_ENDING, ''), fileName || skillFile);
}

export function readSkillText({
  bytes,
  fileName,
  origin,
}: {
  bytes: Uint8Array;
  fileName: string;
  origin: string;
}): SkillEntry {
  const text = orElse(() => new TextDecoder('utf-8', { fatal: true }).decode(bytes), null);
  if (text === null) throw new SaidError(said('That address is not a plain text file.'));
  return parsed(text, fileName, origin);
}
