// GitHub's repositories, issues and pull requests: the one request behind a call, and the answer in words.
import {
  asList,
  asRecord,
  asString,
  asTrimmed,
  isOneOf,
  type UnknownRecord,
} from '../../../../shared/basics/records.ts';
import { searchFor, searchForm } from '../../../../shared/language/search.ts';
import { quotedList } from '../../../../shared/text/strings.ts';
import type { GithubRequest } from '../../connections/github/github-fetch.ts';
import { isRefusal, refusal, type Refusal } from '../../connections/services/refusal.ts';

const MAX_TITLE = 256;
const MAX_BODY = 65_000;
const MAX_REPOS = 100;
const MAX_FILES = 50;
const MAX_DESCRIPTION = 1500;

const ACTIONS = {
  'github.issues': ['list', 'create', 'comment'],
  'github.prs': ['list', 'read', 'comment'],
} as const;

export type ShapedRequest =
  | { ok: true; writes: boolean; request: GithubRequest }
  | { ok: false; refused: string };

function refuseUnknown(toolName: string, args: UnknownRecord, allowed: readonly string[]): Refusal | null {
  const unknown = Object.keys(args).filter((key) => !allowed.includes(key));
  const names = quotedList(unknown);
  return names ? refusal(`${toolName} does not take ${names} (it takes ${allowed.join(', ')})`) : null;
}

/** Reads "owner/name", also from the repository's web address. */
export function repositoryName(value: unknown): string | null {
  const name = asTrimmed(value)
    .replace(/^https:\/\/(?:www\.)?github\.com\//i, '')
    .replace(/(?<!\/)\/+$/, '')
    .replace(/\.git$/, '');
  return /^[a-z\d-]{1,39}\/(?!\.{1,2}$)[\w.-]{1,100}$/i.test(name) ? name : null;
}

function repoPath(args: UnknownRecord): string | Refusal {
  const name = repositoryName(args.repo);
  return name ? `/repos/${name}` : refusal('"repo" must be owner/name, like "octocat/hello-world"');
}

function numberOf(args: UnknownRecord, what: string): number | Refusal {
  const { number: value } = args;
  const text = asTrimmed(value).replace(/^#/, '');
  const found = typeof value === 'number' ? value : Number(text || NaN);
  return Number.isInteger(found) && found > 0 ? found : refusal(`"number" is required — ${what}`);
}

function stateOf({ state }: UnknownRecord): string | Refusal {
  const given = state ?? '';
  if (given === '') return 'open';
  return isOneOf(given, ['open', 'closed', 'all']) ? given : refusal('"state" must be open, closed or all');
}

/** The text as it was given, with its blanks. */
function textOf(
  args: UnknownRecord,
  key: string,
  max: number,
  required: boolean,
): string | undefined | Refusal {
  const value = args[key] ?? '';
  if (typeof value !== 'string') return refusal(`"${key}" must be text`);
  if (!value.trim()) return required ? refusal(`"${key}" is required`) : undefined;
  return value.length > max ? refusal(`"${key}" is longer than ${max} characters`) : value;
}

class Refused extends Error {}

function need<T>(value: T | Refusal): T {
  if (isRefusal(value)) throw new Refused(value.refused);
  return value;
}

function shape(toolName: string, args: UnknownRecord): { writes: boolean; request: GithubRequest } {
  const takes = (...allowed: string[]) => need(refuseUnknown(toolName, args, allowed));
  const read = (path: string) => ({ writes: false, request: { method: 'GET', path } });
  const write = (path: string, body: UnknownRecord) => ({
    writes: true,
    request: { method: 'POST', path, body },
  });

  if (toolName === 'github.repos') {
    takes('query', 'limit');
    const limit = args.limit === undefined ? 30 : args.limit === null ? NaN : Number(args.limit);
    if (!Number.isInteger(limit) || limit < 1 || limit > MAX_REPOS)
      throw new Refused(`"limit" must be 1 to ${MAX_REPOS}`);
    return read(
      `/user/repos?sort=updated&per_page=${asTrimmed(args.query) ? MAX_REPOS : limit}&affiliation=owner,collaborator,organization_member`,
    );
  }
  if (toolName !== 'github.issues' && toolName !== 'github.prs')
    throw new Refused(`${toolName} is not a GitHub tool`);

  const isIssues = toolName === 'github.issues';
  const action = asTrimmed(args.action);
  const actions: readonly string[] = ACTIONS[toolName];
  if (!actions.includes(action)) throw new Refused(`"action" must be one of ${actions.join(', ')}`);
  const repo = need(repoPath(args));

  if (action === 'list') {
    takes('action', 'repo', 'state');
    return read(`${repo}/${isIssues ? 'issues' : 'pulls'}?state=${need(stateOf(args))}&per_page=30`);
  }
  if (action === 'read') {
    takes('action', 'repo', 'number');
    return read(`${repo}/pulls/${need(numberOf(args, "the pull request's number"))}`);
  }
  if (action === 'create') {
    takes('action', 'repo', 'title', 'body', 'labels');
    const title = need(textOf(args, 'title', MAX_TITLE, true));
    const body = need(textOf(args, 'body', MAX_BODY, false));
    const labels = asList(args.labels).filter((label) => asTrimmed(label));
    return write(`${repo}/issues`, { title, ...(body && { body }), ...(labels.length > 0 && { labels }) });
  }
  takes('action', 'repo', 'number', 'body');
  const number = need(numberOf(args, 'which issue or pull request'));
  return write(`${repo}/issues/${number}/comments`, { body: need(textOf(args, 'body', MAX_BODY, true)) });
}

/** The request behind a call of one of the three tools, or why there is none. */
export function shapeGithub(toolName: string, args: UnknownRecord = {}): ShapedRequest {
  try {
    return { ok: true, ...shape(toolName, args) };
  } catch (error) {
    if (error instanceof Refused) return { ok: false, refused: error.message };
    throw error;
  }
}

/** Where to read what a write made. `created` is GitHub's answer to it. */
export function readBackPath(request: GithubRequest, created: unknown): string | null {
  const [, repo, made] = /^(\/repos\/[^/]+\/[^/]+)\/.*?(issues|comments)$/.exec(request.path) ?? [];
  const { id, number } = asRecord(created);
  if (repo && made === 'comments' && typeof id === 'number') return `${repo}/issues/comments/${id}`;
  if (repo && made === 'issues' && typeof number === 'number') return `${repo}/issues/${number}`;
  return null;
}

export function writeMatches(written: unknown, readBack: unknown): boolean {
  const sent = asRecord(written);
  const key = ['title', 'body'].find((name) => typeof sent[name] === 'string');
  const normalised = (value: unknown) => asString(value).replaceAll('\r\n', '\n').trim();
  return Boolean(key && readBack && normalised(sent[key]) === normalised(asRecord(readBack)[key]));
}

function count(value: unknown): string {
  return String(typeof value === 'number' ? value : 0);
}

/** GitHub has no search in the user's own repositories, so what it lists is looked through here. */
export function repositoriesLike(query: string): (repo: UnknownRecord) => boolean {
  const wanted = searchFor(query);
  return (repo) => wanted.isIn(searchForm(asString(repo.full_name)));
}

/** GitHub lists pull requests among the issues. */
export const isIssue = (item: UnknownRecord): boolean => !item.pull_request;

export function describeRepos(repos: readonly UnknownRecord[], query: string): string {
  const lines = repos.map((repo) => {
    const open = count(repo.open_issues_count);
    const issues = open === '0' ? '' : ` — ${open} open issues/PRs`;
    return `- ${asString(repo.full_name)}${repo.private ? ' (private)' : ''}${issues}`;
  });
  if (lines.length > 0) return lines.join('\n');
  return query.trim() ? `No repository matching "${query}".` : 'No repositories.';
}

function authorOf(item: UnknownRecord): string {
  return asString(asRecord(item.user).login);
}

export function describeIssues(items: readonly UnknownRecord[], kind: 'issues' | 'pulls'): string {
  const lines = items.map(
    (item) =>
      `- #${count(item.number)} ${asString(item.title)} — ${asString(item.state)}, by @${authorOf(item)} — ${asString(item.html_url)}`,
  );
  if (lines.length > 0) return lines.join('\n');
  return kind === 'issues' ? 'No issues in that state.' : 'No pull requests in that state.';
}

export function describePull(pull: unknown, files: unknown): string {
  const item = asRecord(pull);
  const state = `${item.merged === true ? 'merged' : asString(item.state)}${item.draft ? ' (draft)' : ''}`;
  const [head, base] = [item.head, item.base].map((branch) => asString(asRecord(branch).ref));
  const description = asTrimmed(item.body).slice(0, MAX_DESCRIPTION);
  const changed = asList(files)
    .slice(0, MAX_FILES)
    .map(asRecord)
    .map((file) => `  ${asString(file.status)} ${asString(file.filename)}`);
  return [
    `#${count(item.number)} ${asString(item.title)} — ${state}, by @${authorOf(item)}`,
    `${head} → ${base}; +${count(item.additions)} −${count(item.deletions)} in ${count(item.changed_files)} files`,
    asString(item.html_url),
    ...(description ? ['', description] : []),
    ...(changed.length > 0 ? ['', 'Files:', ...changed] : []),
  ].join('\n');
}
