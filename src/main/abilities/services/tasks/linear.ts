// Linear: open issues, and changing them. The server knows the queries behind the operations.
import { asList, asRecord, isFiniteNumber, type UnknownRecord } from '../../../../shared/basics/records.ts';
import { isSameName, meantBy } from '../../../../shared/language/names.ts';
import type { CheckedResult, ToolResult } from '../../../agent/tools/tool.ts';
import { str } from '../../connections/services/arguments.ts';
import { clip, holds } from '../../connections/services/texts.ts';
import type { CallArguments } from '../frame/call-arguments.ts';
import { lines, proved, refused, unconfirmed } from '../frame/outcomes.ts';
import { serviceTool } from '../frame/service-tool.ts';
import type { Service } from '../frame/service.ts';

const MAX_TITLE = 500;
const MAX_DESCRIPTION = 60_000;
const MAX_SHOWN = 8000;
const CHECK = 'linear.issues read';

async function run(
  service: Service,
  operation: string,
  variables: UnknownRecord | undefined,
  what: string,
): Promise<UnknownRecord> {
  const { data, errors } = asRecord((await service.ask({ operation, variables }, what)).body);
  const [error] = asList(errors);
  return error ? refused(`${what}: Linear said ${str(asRecord(error).message)}`) : asRecord(data);
}

/** For reading back: whatever goes wrong here, the write has gone through. */
async function readBack(
  service: Service,
  operation: 'issue' | 'comment',
  id: string,
): Promise<UnknownRecord> {
  const answer = id ? await service.peek({ operation, variables: { id } }) : null;
  return asRecord(asRecord(asRecord(answer?.body).data)[operation]);
}

function nodesOf(connection: unknown): UnknownRecord[] {
  return asList(asRecord(connection).nodes).map(asRecord);
}

async function listTeams(service: Service): Promise<UnknownRecord[]> {
  return nodesOf((await run(service, 'teams', undefined, 'listing teams')).teams);
}

async function readIssue(service: Service, id: string): Promise<UnknownRecord> {
  return asRecord((await run(service, 'issue', { id }, 'reading the issue')).issue);
}

function issueText({ identifier, title, state, assignee, url }: UnknownRecord): string {
  const who = str(asRecord(assignee).name);
  return `${str(identifier)} "${str(title)}" — ${str(asRecord(state).name)}${who && ` — ${who}`} — ${str(url)}`;
}

/** From a key such as ENG-12, or from the issue's link. */
function issueKey(value: unknown): string | null {
  const [key = ''] = str(value)
    .replace(/^.*\/issue\//, '')
    .split('/');
  return /^[a-z\d-]{2,60}$/i.test(key.trim()) ? key.trim() : null;
}

function issueOf(args: CallArguments): string {
  return args.read('issue', issueKey, '"issue" is required — like ENG-12, or its link');
}

async function teams(args: CallArguments, service: Service): Promise<ToolResult> {
  args.takes();
  const found = (await listTeams(service)).map(
    ({ key, name, id }) => `- ${str(key)} ${str(name)} — team ${str(id)}`,
  );
  return { ok: true, text: lines('Teams:', found, 'No teams.') };
}

async function list(args: CallArguments, service: Service): Promise<ToolResult> {
  args.takes('team', 'mine', 'query', 'limit');
  const team = args.text('team', 60);
  const query = args.text('query', 200);
  const filter = {
    state: { type: { nin: ['completed', 'canceled'] } },
    ...(args.isTrue('mine') && { assignee: { isMe: { eq: true } } }),
    ...(team && { team: { key: { eq: team.toUpperCase() } } }),
    ...(query && { title: { containsIgnoreCase: query } }),
  };
  const first = args.limit(25, 50);
  const { issues } = await run(service, 'issues', { filter, first }, 'listing issues');
  const found = nodesOf(issues).map((issue) => `- ${issueText(issue)}`);
  return { ok: true, text: lines(`${found.length} open issue(s):`, found, 'No open issues match.', first) };
}

async function read(args: CallArguments, service: Service): Promise<ToolResult> {
  args.takes('issue');
  const issue = await readIssue(service, issueOf(args));
  const comments = nodesOf(issue.comments).map(
    ({ user, body }) => `  ${str(asRecord(user).name)}: ${clip(str(body), 400)}`,
  );
  return {
    ok: true,
    text: [
      issueText(issue),
      '',
      clip(str(issue.description), MAX_SHOWN),
      ...(comments.length > 0 ? ['', 'Comments:', ...comments] : []),
    ].join('\n'),
  };
}

async function teamOf(args: CallArguments, service: Service): Promise<string> {
  const wanted = args.text('team', 60);
  const all = await listTeams(service);
  if (!wanted && all.length !== 1) refused(`"team" is required — this account has ${all.length} teams`);
  const team = wanted ? meantBy(all, wanted, ({ key, id }) => [str(key), str(id)])[0] : all[0];
  return team ? str(team.id) : refused(`no team "${wanted}" — see linear.issues teams`);
}

async function create(args: CallArguments, service: Service): Promise<CheckedResult> {
  args.takes('team', 'title', 'description', 'priority');
  const title = args.requiredText('title', MAX_TITLE);
  const description = args.text('description', MAX_DESCRIPTION);
  const priority = args.isGiven('priority') ? Number(args.values.priority) : undefined;
  if (priority !== undefined && ![0, 1, 2, 3, 4].includes(priority))
    refused('"priority" is 0 (none) to 4 (low); 1 is urgent');
  const teamId = await teamOf(args, service);
  const input = {
    teamId,
    title,
    ...(description && { description }),
    ...(priority !== undefined && { priority }),
  };
  const { issueCreate } = await run(service, 'createIssue', { input }, 'opening the issue');
  const made = asRecord(asRecord(issueCreate).issue);
  const issue = await readBack(service, 'issue', str(made.id));
  if (str(issue.title) !== title)
    return unconfirmed(
      `Opened ${str(made.identifier)}`,
      'reading it back did not show the same title',
      CHECK,
    );
  return proved(`Opened ${str(issue.identifier)} "${title}", read back — ${str(issue.url)}`, {
    claim: `the issue ${str(issue.identifier)} "${title}" is in Linear, read back by id`,
    detail: str(issue.url),
    sent: true,
  });
}

async function stateOf(service: Service, issue: UnknownRecord, wanted: string): Promise<string> {
  const teamId = str(asRecord(issue.team).id);
  const { workflowStates } = await run(service, 'states', { teamId }, "reading the team's states");
  const states = nodesOf(workflowStates);
  const state = states.find(({ name }) => isSameName(str(name), wanted));
  const names = states.map(({ name }) => str(name)).join(', ');
  return state ? str(state.id) : refused(`no state "${wanted}" — this team has ${names}`);
}

async function update(args: CallArguments, service: Service): Promise<CheckedResult> {
  args.takes('issue', 'title', 'description', 'state', 'priority');
  const before = await readIssue(service, issueOf(args));
  const title = args.text('title', MAX_TITLE);
  const description = args.text('description', MAX_DESCRIPTION);
  const state = args.text('state', 100);
  const priority = Number(args.values.priority);
  const input = {
    ...(title && { title }),
    ...(description && { description }),
    ...('priority' in args.values && { priority: isFiniteNumber(priority) ? priority : null }),
    ...(state && { stateId: await stateOf(service, before, state) }),
  };
  if (Object.keys(input).length === 0) refused('say what to change — title, description, state or priority');
  const id = str(before.id);
  await run(service, 'updateIssue', { id, input }, 'changing the issue');
  const issue = await readBack(service, 'issue', id);
  const key = str(issue.identifier) || str(before.identifier);
  const isChanged =
    str(issue.identifier) !== '' &&
    (!title || str(issue.title) === title) &&
    (!state || isSameName(str(asRecord(issue.state).name), state));
  if (!isChanged) return unconfirmed(`Changed ${key}`, 'reading it back did not show the change', CHECK);
  return proved(`Changed ${key}, read back: ${issueText(issue)}`, {
    claim: `${key} shows the change in Linear, read back`,
    detail: str(issue.url),
  });
}

async function comment(args: CallArguments, service: Service): Promise<CheckedResult> {
  args.takes('issue', 'text');
  const issue = await readIssue(service, issueOf(args));
  const text = args.requiredText('text', 50_000);
  const input = { issueId: str(issue.id), body: text };
  const { commentCreate } = await run(service, 'createComment', { input }, 'commenting');
  const id = str(asRecord(asRecord(commentCreate).comment).id);
  const made = await readBack(service, 'comment', id);
  const commented = `Commented on ${str(issue.identifier)}`;
  if (!holds(str(made.body), text))
    return unconfirmed(commented, 'reading the comment back did not show the same text', CHECK);
  return proved(`${commented}, read back — ${str(made.url)}`, {
    claim: `the comment is on ${str(issue.identifier)} in Linear, read back by id`,
    detail: str(made.url),
    sent: true,
  });
}

export const linearTool = serviceTool({
  name: 'linear.issues',
  service: 'linear',
  args: '{ "action": "teams" | "list" | "read" | "create" | "update" | "comment", "team"?: "ENG", "issue"?: "ENG-12", "mine"?: true, "query"?: "…", "title"?: "…", "description"?: "…", "state"?: "In Progress", "priority"?: 2, "text"?: "…", "limit"?: 25 }',
  reads: ['teams', 'list', 'read'],
  actions: { teams, list, read, create, update, comment },
});
