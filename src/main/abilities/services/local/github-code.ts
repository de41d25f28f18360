// A repository's files and workflow runs on GitHub. It is only ever read.
import { asList, asRecord, asString, type UnknownRecord } from '../../../../shared/basics/records.ts';
import { SITES } from '../../../../shared/connections/sites.ts';
import type { FailedResult, Tool, ToolResult } from '../../../agent/tools/tool.ts';
import { githubStatus } from '../../connections/github/connection.ts';
import { githubFetch } from '../../connections/github/github-fetch.ts';
import { str } from '../../connections/services/arguments.ts';
import { clip } from '../../connections/services/texts.ts';
import { repositoryName } from '../formats/github.ts';
import { minuteOf } from '../formats/times.ts';
import type { CallArguments } from '../frame/call-arguments.ts';
import { failedWith, lines, refused, Stop } from '../frame/outcomes.ts';
import { actionTool } from '../frame/service-tool.ts';

export const GITHUB_NOT_CONNECTED: FailedResult = {
  ok: false,
  text: `NOT CONNECTED: GitHub has no connection in Dorvane, and none is needed. Do not ask the user to connect or set up anything. Do it on https://${SITES.github} in their Chrome (tabs.open), where they are already signed in.`,
};

/** Gets a path of GitHub's API. */
type Get = (path: string, what: string) => Promise<unknown>;

function getter(signal: AbortSignal): Get {
  return async (path, what) => {
    const { ok, status, body, notConnected, message } = await githubFetch(
      { method: 'GET', path },
      undefined,
      signal,
    );
    if (ok) return body;
    if (notConnected) throw new Stop(GITHUB_NOT_CONNECTED);
    const gone = 'GitHub says there is no such thing, or this account cannot see it';
    return failedWith(
      `${what}: ${status === 404 ? gone : message || `GitHub answered ${status || 'nothing'}`}`,
    );
  };
}

function repoOf(args: CallArguments): string {
  return `/repos/${args.read('repo', repositoryName, '"repo" must be owner/name')}`;
}

async function file(args: CallArguments, get: Get): Promise<ToolResult> {
  const repo = repoOf(args);
  args.takes('repo', 'path', 'ref');
  const path = args.text('path').replace(/^\/+/, '');
  const parts = path.split('/');
  if (parts.some((part) => part === '.' || part === '..'))
    refused('"path" must be a path inside the repository');
  const reason = '"ref" must be a branch, tag or commit';
  const ref = args.isGiven('ref') ? args.matching('ref', /^[\w./-]{1,200}$/, reason) : '';
  const query = ref && `?ref=${encodeURIComponent(ref)}`;
  const found = await get(
    `${repo}/contents/${parts.map(encodeURIComponent).join('/')}${query}`,
    'reading the file',
  );

  if (Array.isArray(found)) {
    const entries = asList(found)
      .map(asRecord)
      .map(({ name, type, size }) => `- ${str(name)}${type === 'dir' ? '/' : ` (${str(size)} bytes)`}`);
    return { ok: true, text: lines(`${path || '/'}:`, entries, 'Empty folder.') };
  }
  const { encoding, size, content, html_url: link } = asRecord(found);
  if (encoding !== 'base64')
    return { ok: true, text: `${path} is too large to read here (${str(size)} bytes): ${str(link)}` };
  const text = Buffer.from(asString(content), 'base64').toString();
  return { ok: true, text: `${path} — ${str(link)}\n\n${clip(text, 30_000)}` };
}

function stateOf({ status, conclusion }: UnknownRecord): string {
  return [str(status), str(conclusion)].filter(Boolean).join('/');
}

async function runs(args: CallArguments, get: Get): Promise<ToolResult> {
  const repo = repoOf(args);
  args.takes('repo', 'branch');
  const branch = args.text('branch', 200);
  const query = `?per_page=10${branch && `&branch=${encodeURIComponent(branch)}`}`;
  const body = await get(`${repo}/actions/runs${query}`, 'listing runs');
  const found = asList(asRecord(body).workflow_runs)
    .map(asRecord)
    .map(
      (item) =>
        `- ${str(item.name)} on ${str(item.head_branch)} — ${stateOf(item)} — ${minuteOf(item.created_at)} — run ${str(item.id)} — ${str(item.html_url)}`,
    );
  return { ok: true, text: lines('Latest workflow runs:', found, 'No workflow runs.') };
}

function jobLine(item: unknown): string {
  const job = asRecord(item);
  const failed = asList(job.steps)
    .map(asRecord)
    .filter(({ conclusion }) => conclusion === 'failure')
    .map(({ name }) => str(name));
  return `- ${str(job.name)}: ${stateOf(job)}${failed.length > 0 ? ` — failed at: ${failed.join(', ')}` : ''}`;
}

async function run(args: CallArguments, get: Get): Promise<ToolResult> {
  const repo = repoOf(args);
  args.takes('repo', 'id');
  const id = args.matching('id', /^\d{1,20}$/, '"id" is required — the run id from github.code runs');
  const path = `${repo}/actions/runs/${id}`;
  const [found, jobs] = await Promise.all([
    get(path, 'reading the run'),
    get(`${path}/jobs`, 'reading the jobs'),
  ]);
  const item = asRecord(found);
  const head = `${str(item.name)} on ${str(item.head_branch)}: ${stateOf(item)} — ${str(item.html_url)}`;
  return { ok: true, text: [head, ...asList(asRecord(jobs).jobs).map(jobLine)].join('\n') };
}

/** Says that there is no connection before it looks at any argument. */
export function whileConnected(tool: Tool): Tool {
  return {
    ...tool,
    run: async (args, context) => (githubStatus().connected ? tool.run(args, context) : GITHUB_NOT_CONNECTED),
  };
}

export const githubCodeTool = whileConnected(
  actionTool(
    {
      name: 'github.code',
      args: '{ "action": "file" | "runs" | "run", "repo": "owner/name", "path"?: "src/main.ts", "ref"?: "main", "branch"?: "main", "id"?: 123456 }',
      step: 'read on GitHub',
      reads: ['file', 'runs', 'run'],
      actions: { file, runs, run },
    },
    'github',
    getter,
  ),
);
