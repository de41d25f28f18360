// Repositories, issues and pull requests on GitHub. What is written is read back from there.
import {
  asList,
  asRecord,
  asString,
  asTrimmed,
  isOneOf,
  type UnknownRecord,
} from '../../../../shared/basics/records.ts';
import { ONLY_READS } from '../../../agent/reasoning/goal/coverage.ts';
import { unproved, verifiedBy } from '../../../agent/tools/checked.ts';
import type { CheckedResult, Tool, ToolContext } from '../../../agent/tools/tool.ts';
import { serverPrompt } from '../../../core/routes/server-prompts.ts';
import { type GithubAnswer, githubFetch, type GithubRequest } from '../../connections/github/github-fetch.ts';
import { str } from '../../connections/services/arguments.ts';
import {
  describeIssues,
  describePull,
  describeRepos,
  isIssue,
  readBackPath,
  repositoriesLike,
  shapeGithub,
  writeMatches,
} from '../formats/github.ts';
import { failedWith, proved, refused, Stop, unconfirmed, untilStopped } from '../frame/outcomes.ts';
import { GITHUB_NOT_CONNECTED, whileConnected } from './github-code.ts';

function reasonOf({ status, message }: GithubAnswer): string {
  if (status === 404)
    return 'GitHub says there is no such repository, issue or pull request — or the connected account cannot see it';
  if (status === 403) return `GitHub refused it${message ? `: ${message}` : ''}`;
  return message || `GitHub answered ${status || 'nothing'}`;
}

async function answerOf(request: GithubRequest, signal: AbortSignal): Promise<unknown> {
  const answer = await githubFetch(request, undefined, signal);
  if (answer.notConnected) throw new Stop(GITHUB_NOT_CONNECTED);
  return answer.ok ? answer.body : failedWith(reasonOf(answer));
}

const LISTED = 30;
const PAGES_READ = 10;
const MORE = '\n(There may be more than these: GitHub lists further ones, which were not read.)';

/** Reads on until as much is found as a list shows: what is wanted can stand on a later page. */
async function list(
  { method, path }: GithubRequest,
  { isWanted = () => true, most = LISTED }: { isWanted?: (item: UnknownRecord) => boolean; most?: number },
  describe: (items: readonly UnknownRecord[]) => string,
  signal: AbortSignal,
): Promise<string> {
  const size = Number(new URLSearchParams(path.split('?')[1]).get('per_page'));
  const found: UnknownRecord[] = [];
  for (let page = 1; page <= PAGES_READ && found.length < most; page++) {
    const listed = asList(await answerOf({ method, path: `${path}&page=${page}` }, signal)).map(asRecord);
    found.push(...listed.filter(isWanted));
    if (listed.length < size && found.length <= most) return describe(found);
  }
  return describe(found.slice(0, most)) + MORE;
}

async function read(
  name: string,
  args: UnknownRecord,
  request: GithubRequest,
  signal: AbortSignal,
): Promise<string> {
  if (name === 'github.repos') {
    const query = asString(args.query);
    const wanted = { isWanted: repositoriesLike(query), most: Number(args.limit ?? LISTED) };
    return list(request, wanted, (repos) => describeRepos(repos, query), signal);
  }
  if (name === 'github.issues')
    return list(request, { isWanted: isIssue }, (items) => describeIssues(items, 'issues'), signal);
  if (asTrimmed(args.action) === 'list')
    return list(request, {}, (items) => describeIssues(items, 'pulls'), signal);
  const body = await answerOf(request, signal);
  const files = await githubFetch(
    { method: 'GET', path: `${request.path}/files?per_page=50` },
    undefined,
    signal,
  );
  return describePull(body, files.ok ? files.body : null);
}

async function write(
  args: UnknownRecord,
  request: GithubRequest,
  signal: AbortSignal,
): Promise<CheckedResult> {
  const created = asRecord(await answerOf(request, signal));
  const path = readBackPath(request, created);
  const found = path ? await githubFetch({ method: 'GET', path }, undefined, signal) : null;
  const isNew = asTrimmed(args.action) === 'create';
  const repo = asString(args.repo);
  const link = str(created.html_url);
  const sentence = isNew
    ? `Opened issue #${str(created.number) || '?'} in ${repo}`
    : `Commented on ${repo}#${str(args.number)}`;
  if (!found?.ok || !writeMatches(request.body, found.body))
    return unconfirmed(
      `${sentence}${link && ` — ${link}`}`,
      'reading it back from GitHub did not show the same text',
      'github.issues list',
    );
  return proved(`${sentence}, read back from GitHub: ${link}`, {
    claim: `the ${isNew ? 'issue' : 'comment'} is on GitHub at ${link}, read back by id`,
    detail: link,
    sent: true,
  });
}

const looks = ({ action }: UnknownRecord) => isOneOf(asTrimmed(action), ['list', 'read']);

function githubTool(name: string, args: string): Tool {
  const isReader = name === 'github.repos';
  const run = (given: UnknownRecord, { signal }: ToolContext) =>
    untilStopped(async () => {
      const shaped = shapeGithub(name, given);
      if (!shaped.ok) return refused(shaped.refused);
      if (shaped.writes) return write(given, shaped.request, signal);
      return unproved(await read(name, given, shaped.request, signal));
    });
  return whileConnected({
    name,
    summary: serverPrompt(`tool.${name}`, 1),
    args,
    step: 'work on GitHub',
    ...(!isReader && { words: 'written' }),
    actionClass: isReader ? 'read' : 'outward',
    lane: 'quiet',
    paths: 'none',
    lock: 'none',
    app: 'github',
    sends: 'none',
    integration: true,
    ...(!isReader && { looks }),
    asks: (given) => !isReader && !looks(given),
    ...(isReader
      ? { verifier: ONLY_READS, run }
      : verifiedBy('the issue or the comment is read back from GitHub by its id', run)),
  });
}

export const githubTools: readonly Tool[] = [
  githubTool('github.repos', '{ "query"?: "dorvane", "limit"?: 30 }'),
  githubTool(
    'github.issues',
    '{ "action": "list" | "create" | "comment", "repo": "owner/name", "state"?: "open", "title"?: "…", "body"?: "…", "number"?: 12, "labels"?: ["bug"] }',
  ),
  githubTool(
    'github.prs',
    '{ "action": "list" | "read" | "comment", "repo": "owner/name", "number"?: 34, "state"?: "open", "body"?: "…" }',
  ),
];
