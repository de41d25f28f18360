// Skills as Markdown with a front-matter header: the stored form, and the looser reading of imported files.
import { said } from '../../language/said.ts';
import { upperFirst } from '../../text/strings.ts';
import { keywordsOf } from './tokens.ts';
import {
  cleanBody,
  listOf,
  oneLine,
  ORIGIN_CHARS,
  textProblem,
  USER_SKILL_ID,
  USER_SKILL_LIMITS,
  withLineFeeds,
  type SkillResult,
  type UserSkill,
} from './user-skill.ts';

export type ImportedSkill = Pick<UserSkill, 'title' | 'when' | 'body' | 'applies' | 'tags'>;

const FRONT_MATTER = /^---\n(.*?)\n---[ \t]*(?:\n(.*))?$/s;
const HEADER_LINE = /^([A-Za-z][\w-]*)\s*:(.*)$/s;
/** Says that the value follows on indented lines. */
const BLOCK_MARKER = /^[>|][-+]?$/;
const INDENTED = /^\s+\S/;
const QUOTED = /^(["'])(.*)\1$/s;
const TOP_HEADING = /^\s*#[ \t]+([^\n]*)\n?/;

/** The header's values by their lower-cased keys. */
function readHeader(text: string): Map<string, string> {
  const header = new Map<string, string>();
  const lines = text.split(/\r?\n/);
  for (const [index, line] of lines.entries()) {
    const [, key, written = ''] = HEADER_LINE.exec(line) ?? [];
    if (!key) continue;
    const value = BLOCK_MARKER.test(written.trim()) ? indentedFrom(lines, index + 1) : written.trim();
    header.set(key.toLowerCase(), value.replace(QUOTED, '$2'));
  }
  return header;
}

function indentedFrom(lines: readonly string[], start: number): string {
  let end = start;
  while (INDENTED.test(lines[end] ?? '')) end++;
  return lines
    .slice(start, end)
    .map((line) => line.trim())
    .join(' ');
}

function humanise(text: string): string {
  return upperFirst(text.replace(/[-_]+/g, ' ').trim());
}

const asTitle = (text: string | undefined) => oneLine(text, USER_SKILL_LIMITS.title);

/** The title comes from the header, else from the opening heading, which then leaves the body, else from the file's name. */
function findTitle(
  header: Map<string, string>,
  body: string,
  fileName: string,
): { title: string; body: string } {
  const named = asTitle(header.get('title')) || asTitle(humanise(header.get('name') ?? ''));
  if (named) return { title: named, body };
  const heading = asTitle(TOP_HEADING.exec(body)?.[1]?.replace(/[#*_`]+/g, ''));
  if (heading) return { title: heading, body: body.replace(TOP_HEADING, '') };
  const stem = fileName.replace(/\.(?:md|markdown|txt)$/i, '');
  return { title: stem.toLowerCase() === 'skill' ? '' : asTitle(humanise(stem)), body };
}

export function parseSkillMarkdown(text: string, fileName = ''): SkillResult<ImportedSkill> {
  const problem = textProblem(text);
  if (problem) return { ok: false, error: problem };
  const markdown = withLineFeeds(text);
  const [, headerText = '', rest = ''] = FRONT_MATTER.exec(markdown) ?? ['', '', markdown];
  const header = readHeader(headerText);
  const { title, body: steps } = findTitle(header, rest, fileName);
  if (!title)
    return {
      ok: false,
      error: said('It needs a title: a “# Title” line at the top, or a title in its header.'),
    };
  const body = cleanBody(steps);
  if (!body) return { ok: false, error: said('It has a title but no steps.') };
  const when = oneLine(header.get('when') || header.get('description'), USER_SKILL_LIMITS.when);
  const applies = header.get('applies') ? listOf(header.get('applies')) : keywordsOf(`${title} ${when}`);
  return { ok: true, skill: { title, when, body, applies, tags: listOf(header.get('tags')) } };
}

/** Values are written bare, except one that the reader would take for a block marker or would unwrap. */
function headerLine([key, value]: [string, string]): string {
  return `${key}: ${BLOCK_MARKER.test(value) || QUOTED.test(value) ? `"${value}"` : value}`;
}

export function serialiseSkill(skill: UserSkill): string {
  const header = {
    id: skill.id,
    title: asTitle(skill.title),
    tags: skill.tags.join(', '),
    applies: skill.applies.join(', '),
    when: oneLine(skill.when, USER_SKILL_LIMITS.when),
    source: skill.source,
    uploaded: String(skill.uploaded),
    created: skill.createdAt,
    updated: skill.updatedAt,
    ...(skill.origin && { origin: oneLine(skill.origin, ORIGIN_CHARS) }),
  };
  return ['---', ...Object.entries(header).map(headerLine), '---', skill.body.trim(), ''].join('\n');
}

/** Null for a text that is not a stored skill. */
export function parseStoredSkill(text: string): UserSkill | null {
  const [, headerText = '', body = ''] = FRONT_MATTER.exec(withLineFeeds(text)) ?? [];
  const header = readHeader(headerText);
  const value = (key: string) => header.get(key) ?? '';
  const id = value('id');
  const origin = value('origin');
  if (!USER_SKILL_ID.test(id) || !value('title')) return null;
  return {
    id,
    title: value('title'),
    tags: listOf(value('tags')),
    applies: listOf(value('applies')),
    when: value('when'),
    body: body.trim(),
    source: value('source') === 'learned' || id.startsWith('learned.') ? 'learned' : 'user',
    uploaded: value('uploaded') !== 'false',
    createdAt: value('created'),
    updatedAt: value('updated') || value('created'),
    ...(origin && { origin }),
  };
}
