// A user skill is a procedure that the person wrote or recorded: how they want a kind of task done.
import { asString, toText } from '../../basics/records.ts';
import { type Said, said } from '../../language/said.ts';
import { cutText } from '../../text/cut.ts';
import { collapseSpaces } from '../../text/strings.ts';
import { keywordsOf } from './tokens.ts';

const MIB = 1024 * 1024;

export const USER_SKILL_LIMITS = {
  importBytes: 5 * MIB,
  packageBytes: 10 * MIB,
  title: 120,
  when: 300,
  body: 5 * MIB,
  minBody: 20,
  /** The most skills kept on one computer. */
  count: 300,
  /** The skills put into a prompt, the characters of each one's steps there, and of all of them. */
  topK: 2,
  promptChars: 1500,
  promptTotalChars: 3200,
} as const;

export const USER_SKILL_ID = /^(?:user|learned)\.[a-z0-9][a-z0-9-]{0,47}$/;
export const ORIGIN_CHARS = 300;

const MAX_LIST_ITEMS = 24;
const LIST_ITEM_CHARS = 40;
const SLUG_CHARS = 40;
const LAST_ID_NUMBER = 999;

export type SkillSource = 'user' | 'learned';

export interface UserSkill {
  /** Its source, a dot and a slug. */
  id: string;
  title: string;
  tags: string[];
  /** The key words that it applies to. */
  applies: string[];
  /** When to use it. */
  when: string;
  /** The steps. */
  body: string;
  source: SkillSource;
  /** Whether the product's server has it. */
  uploaded: boolean;
  createdAt: string;
  updatedAt: string;
  /** The file name or address that it came from. */
  origin?: string;
}

/** The origin of a procedure that the person showed while a session of "Learn my job" ran. */
export const SHOWN_JOB = 'Learn my job';

/** Not the person's own: neither written nor shown by them. */
export function isTaughtByRuns({ source, origin }: UserSkill): boolean {
  return source === 'learned' && origin !== SHOWN_JOB;
}

export type SkillResult<Skill> = { ok: true; skill: Skill } | { ok: false; error: Said };

/** As it comes from a page or a model. */
export type SkillInput = Partial<
  Record<'id' | 'title' | 'when' | 'body' | 'applies' | 'tags' | 'source' | 'origin', unknown>
>;

export function oneLine(value: unknown, limit: number): string {
  return cutText(
    toText(value)
      .replace(/[\r\n\t]+/g, ' ')
      .replace(/\s{2,}/g, ' ')
      .trim(),
    limit,
  );
}

/** Short lower-case labels, each once, from a list or from a text with commas. */
export function listOf(value: unknown, limit = MAX_LIST_ITEMS): string[] {
  const items: unknown[] = Array.isArray(value) ? value : asString(value).split(',');
  const labels = items.map((item) => collapseSpaces(toText(item)).toLowerCase());
  return [...new Set(labels.filter((label) => label && label.length <= LIST_ITEM_CHARS))].slice(0, limit);
}

export function withLineFeeds(text: string): string {
  return text.replace(/^\uFEFF/, '').replace(/\r\n?/g, '\n');
}

/** A skill may come from anywhere, and the model route would put a server-held text in place of a placeholder in it. */
export function breakPlaceholders(text: string): string {
  return text.replace(/<<\s*dorvane:/gi, '<< dorvane:');
}

export function cleanBody(text: string): string {
  return cutText(
    breakPlaceholders(withLineFeeds(text))
      .replace(/\n{4,}/g, '\n\n\n')
      .trim(),
    USER_SKILL_LIMITS.body,
  );
}

const CONTROL_CHARACTER = /[\u0000-\u0008\u000B\u000C\u000E-\u001F\u007F]/;
const WEB_PAGE = /^\s*<(?:!doctype\s+html|html)\b/i;

/** Why a text cannot be a skill, or null. */
export function textProblem(text: unknown): Said | null {
  const { importBytes } = USER_SKILL_LIMITS;
  if (typeof text !== 'string' || !text.trim()) return said('There is nothing in it.');
  if (new TextEncoder().encode(text).length > importBytes) {
    return said('That is too big for a skill (the limit is {mb} MB).', { mb: importBytes / MIB });
  }
  if (CONTROL_CHARACTER.test(text)) return said('That is not a plain text file.');
  return WEB_PAGE.test(text)
    ? said('That is a web page, not a skill. Link to the raw .md file instead.')
    : null;
}

export function skillIdFor(title: string, source: SkillSource, taken: ReadonlySet<string>): string {
  const dashed = title
    .toLowerCase()
    .normalize('NFKD')
    .replace(/[^a-z0-9]+/g, '-');
  const slug = dashed.replace(/^-/, '').slice(0, SLUG_CHARS).replace(/-$/, '');
  const id = `${source}.${slug || 'skill'}`;
  if (!taken.has(id)) return id;
  for (let number = 2; number <= LAST_ID_NUMBER; number++) {
    if (!taken.has(`${id}-${number}`)) return `${id}-${number}`;
  }
  return `${id}-${Date.now().toString(36)}`;
}

function bodyProblem(written: string, cleaned: string): Said | null {
  const { minBody } = USER_SKILL_LIMITS;
  if (!cleaned) return said('Write the steps.');
  const tooShort =
    cleaned.length < minBody
      ? said('The steps are too short: write at least {n} characters.', { n: minBody })
      : null;
  return textProblem(written) ?? tooShort;
}

/** Validates a new or changed skill and completes its record. `existing` is the stored skill that it replaces. */
export function buildSkill(
  input: SkillInput,
  taken: ReadonlySet<string>,
  now: Date | number,
  existing?: UserSkill | null,
): SkillResult<UserSkill> {
  const title = oneLine(input.title, USER_SKILL_LIMITS.title);
  if (!title) return { ok: false, error: said('Give it a title.') };
  const body = cleanBody(toText(input.body));
  const error = bodyProblem(toText(input.body), body);
  if (error) return { ok: false, error };

  const when = oneLine(input.when, USER_SKILL_LIMITS.when);
  const source = existing?.source ?? (input.source === 'learned' ? 'learned' : 'user');
  const applies = listOf(input.applies);
  const askedId = asString(input.id);
  const idIsFree = USER_SKILL_ID.test(askedId) && askedId.startsWith(`${source}.`) && !taken.has(askedId);
  const origin = oneLine(input.origin || existing?.origin, ORIGIN_CHARS);
  const updatedAt = new Date(now).toISOString();
  const skill: UserSkill = {
    id: existing?.id ?? (idIsFree ? askedId : skillIdFor(title, source, taken)),
    title,
    tags: input.tags == null ? (existing?.tags ?? []) : listOf(input.tags),
    applies: applies.length > 0 ? applies : keywordsOf(`${title} ${when}`),
    when,
    body,
    source,
    uploaded: existing?.uploaded ?? source !== 'user',
    createdAt: existing?.createdAt ?? updatedAt,
    updatedAt,
    ...(origin && { origin }),
  };
  return { ok: true, skill };
}
