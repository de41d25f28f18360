// Turns a skill package into one Markdown text: its SKILL.md, its readable files, and the names of the others.
// Nothing in a package is ever run.
import { withLineFeeds } from '../../../../shared/agent/skills/user-skill.ts';
import { orElse } from '../../../../shared/basics/attempt.ts';
import { SaidError } from '../../../../shared/basics/failures.ts';
import { said } from '../../../../shared/language/said.ts';
import { wordSet } from '../../../../shared/text/word-sets.ts';
import type { ArchivePart } from '../../../core/archive/zip-format.ts';
import { PACKAGE_LIMITS, readPackage } from './package-zip.ts';

const TEXT_EXT =
  wordSet(`md markdown txt text json yaml yml toml csv tsv xml htm html css js mjs cjs ts tsx jsx py sh
  bash ps1 bat cmd rb go rs java kt swift c h cpp hpp cs php sql r lua ini cfg conf env.example`);
const PROSE = /\.(?:md|markdown|txt|text)$/i;
const MARKDOWN = /\.(?:md|markdown)$/i;
const SKILL_FILE = /(?:^|\/)SKILL\.md$/i;
const ZERO_TESTED_BYTES = 4096;
const NAMES_LISTED = 200;

export interface SkillPackage {
  markdown: string;
  /** The path of the SKILL.md. */
  skillFile: string;
  /** How many files are in the text. */
  resources: number;
  skipped: string[];
}

/** The folder that macOS adds to what it packs. */
const isOwn = ({ name }: ArchivePart) => !name.startsWith('__MACOSX/');
const depth = ({ name }: ArchivePart) => name.split('/').length;

function findSkillFile(parts: readonly ArchivePart[]): ArchivePart | null {
  const own = parts.filter(isOwn);
  const [shallowest] = own
    .filter(({ name }) => SKILL_FILE.test(name))
    .toSorted((first, second) => depth(first) - depth(second));
  if (shallowest) return shallowest;
  const [only, another] = own.filter(({ name }) => MARKDOWN.test(name));
  return another ? null : (only ?? null);
}

/** Null for what is not text. */
function textOf(data: Buffer): string | null {
  if (data.subarray(0, ZERO_TESTED_BYTES).includes(0)) return null;
  const text = orElse(() => new TextDecoder('utf-8', { fatal: true }).decode(data), null);
  return text === null ? null : withLineFeeds(text).trimEnd();
}

function isTextName(name: string): boolean {
  const lower = name.toLowerCase();
  return [...TEXT_EXT].some((ending) => lower.endsWith(`.${ending}`));
}

function section(name: string, text: string): string {
  const heading = `\n\n## Resource: ${name}\n\n`;
  if (PROSE.test(name)) return heading + text;
  const language = name.slice(name.lastIndexOf('.') + 1).toLowerCase();
  // A fence within the text would end ours.
  return `${heading}\`\`\`${language}\n${text.replaceAll('```', 'ʼʼʼ')}\n\`\`\``;
}

function skippedSection(skipped: readonly string[]): string {
  const lines = skipped.slice(0, NAMES_LISTED).map((name) => `- ${name}`);
  return `\n\n## Files in the package not included\n\n${lines.join('\n')}`;
}

export function packageToMarkdown(bytes: Buffer): SkillPackage {
  const parts = readPackage(bytes);
  const skill = findSkillFile(parts);
  if (!skill) throw new SaidError(said('That package has no SKILL.md in it.'));
  const steps = textOf(skill.data);
  if (steps === null) throw new SaidError(said('Its SKILL.md is not plain text.'));

  const base = skill.name.slice(0, skill.name.lastIndexOf('/') + 1);
  const beside = parts.filter(
    (part) =>
      part !== skill && isOwn(part) && part.name.startsWith(base) && !/(?:^|\/)\.[^/]*$/.test(part.name),
  );
  const sections = [steps];
  const skipped: string[] = [];
  let chars = steps.length;
  for (const { name, data } of beside.toSorted((first, second) => first.name.localeCompare(second.name))) {
    const relative = name.slice(base.length);
    const text = isTextName(relative) ? textOf(data) : null;
    const added = text === null ? '' : section(relative, text);
    if (added && chars + added.length <= PACKAGE_LIMITS.bodyChars) {
      sections.push(added);
      chars += added.length;
    } else skipped.push(relative);
  }
  const resources = sections.length - 1;
  const closing = skipped.length > 0 ? skippedSection(skipped) : '';
  if (chars + closing.length <= PACKAGE_LIMITS.bodyChars) sections.push(closing);
  return { markdown: `${sections.join('')}\n`, skillFile: skill.name, resources, skipped };
}
