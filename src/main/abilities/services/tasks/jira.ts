// Jira: searching issues, reading them, opening new ones and commenting.
import { asList, asRecord } from '../../../../shared/basics/records.ts';
import { isSameName } from '../../../../shared/language/names.ts';
import type { CheckedResult, ToolResult } from '../../../agent/tools/tool.ts';
import { str } from '../../connections/services/arguments.ts';
import { clip, holds } from '../../connections/services/texts.ts';
import { lastIntegrationStatus } from '../../connections/status/status.ts';
import { jiraKey, jiraProject } from '../formats/ids.ts';
import { adfDoc, adfText } from '../formats/marked-up.ts';
import type { CallArguments } from '../frame/call-arguments.ts';
import { lines, proved, refused, unconfirmed } from '../frame/outcomes.ts';
import { serviceTool } from '../frame/service-tool.ts';
import type { Service } from '../frame/service.ts';

const MAX_TEXT = 30_000;
const FIELDS = 'summary,status,assignee,priority,issuetype,updated';
const COMMENTS_SHOWN = 20;
const CHECK = 'jira.issues read';

/** The issue's page on the user's own site; its bare key while the site is not known. */
function jiraLink(key: string): string {
  const site = str(lastIntegrationStatus()?.services.jira?.account);
  return /^[a-z\d.-]+\.[a-z]{2,}$/i.test(site) ? `https://${site}/browse/${key}` : key;
}

function issueText(item: unknown): string {
  const { key, fields } = asRecord(item);
  const { summary, status, assignee } = asRecord(fields);
  const who = str(asRecord(assignee).displayName);
  return `${str(key)} "${str(summary)}" — ${str(asRecord(status).name)}${who && ` — ${who}`} — ${jiraLink(str(key))}`;
}

function issueOf(args: CallArguments): string {
  return args.read('issue', jiraKey, '"issue" is required — like ENG-12, or its link');
}

async function projects(args: CallArguments, service: Service): Promise<ToolResult> {
  args.takes();
  const request = { path: '/project/search', query: { maxResults: 50 } };
  const { values } = asRecord((await service.ask(request, 'listing projects')).body);
  const found = asList(values)
    .map(asRecord)
    .map(({ key, name }) => `- ${str(key)} ${str(name)}`);
  return { ok: true, text: lines('Projects:', found, 'No projects this account can see.') };
}

function builtQuery(args: CallArguments): string {
  const project = args.isGiven('project')
    ? args.read('project', jiraProject, '"project" must be a project key like ENG')
    : '';
  const words = args.text('query', 200).replace(/["\\]/g, ' ').trim();
  const clauses = [
    'statusCategory != Done',
    project && `project = "${project}"`,
    args.isTrue('mine') && 'assignee = currentUser()',
    words && `text ~ "${words}"`,
  ];
  return `${clauses.filter(Boolean).join(' AND ')} ORDER BY updated DESC`;
}

async function search(args: CallArguments, service: Service): Promise<ToolResult> {
  args.takes('jql', 'project', 'mine', 'query', 'limit');
  const maxResults = args.limit(25, 50);
  const jql = args.text('jql', 2000) || builtQuery(args);
  const request = { path: '/search/jql', query: { jql, maxResults, fields: FIELDS } };
  const { issues } = asRecord((await service.ask(request, 'searching Jira')).body);
  const found = asList(issues).map((issue) => `- ${issueText(issue)}`);
  return {
    ok: true,
    text: lines(`${found.length} issue(s) for ${jql}:`, found, `No issues match ${jql}.`, maxResults),
  };
}

async function read(args: CallArguments, service: Service): Promise<ToolResult> {
  args.takes('issue');
  const request = {
    path: `/issue/${issueOf(args)}`,
    query: { fields: `${FIELDS},description,project,comment` },
  };
  const { body } = await service.ask(request, 'reading the issue');
  const { description, comment } = asRecord(asRecord(body).fields);
  const comments = asList(asRecord(comment).comments)
    .slice(-COMMENTS_SHOWN)
    .map(asRecord)
    .map((item) => `  ${str(asRecord(item.author).displayName)}: ${clip(adfText(item.body).trim(), 400)}`);
  return {
    ok: true,
    text: [
      issueText(body),
      '',
      clip(adfText(description).trim(), 8000),
      ...(comments.length > 0 ? ['', 'Comments:', ...comments] : []),
    ].join('\n'),
  };
}

async function issueType(
  service: Service,
  project: string,
  wanted: string,
): Promise<{ id: string; name: string }> {
  const path = `/issue/createmeta/${project}/issuetypes`;
  const { issueTypes, values } = asRecord(
    (await service.ask({ path }, "reading the project's issue types")).body,
  );
  const types = asList(issueTypes ?? values)
    .map(asRecord)
    .filter(({ subtask }) => subtask !== true)
    .map(({ id, name }) => ({ id: str(id), name: str(name) }));
  const type =
    types.find(({ name }) => isSameName(name, wanted || 'Task')) ?? (wanted ? undefined : types[0]);
  const names = types.map((item) => item.name).join(', ');
  return type ?? refused(`${project} has no issue type "${wanted || 'Task'}" — it has ${names}`);
}

async function create(args: CallArguments, service: Service): Promise<CheckedResult> {
  args.takes('project', 'summary', 'description', 'type');
  const project = args.read(
    'project',
    jiraProject,
    '"project" is required — its key, like ENG (see jira.issues projects)',
  );
  const summary = args.requiredText('summary', 255);
  const description = args.text('description', MAX_TEXT);
  const type = await issueType(service, project, str(args.values.type).trim());
  const fields = {
    project: { key: project },
    issuetype: { id: type.id },
    summary,
    ...(description && { description: adfDoc(description) }),
  };
  const made = await service.ask({ method: 'POST', path: '/issue', body: { fields } }, 'opening the issue');
  const key = str(asRecord(made.body).key);
  const found = key ? await service.peek({ path: `/issue/${key}`, query: { fields: 'summary' } }) : null;
  if (!found?.ok || asRecord(asRecord(found.body).fields).summary !== summary)
    return unconfirmed(
      key ? `Opened ${key}` : 'Opened an issue',
      'reading it back did not show the same summary',
      CHECK,
    );
  const link = jiraLink(key);
  return proved(`Opened ${key} "${summary}" (${type.name}), read back — ${link}`, {
    claim: `the issue ${key} "${summary}" is in Jira, read back by key`,
    detail: link,
    sent: true,
  });
}

async function comment(args: CallArguments, service: Service): Promise<CheckedResult> {
  args.takes('issue', 'text');
  const key = issueOf(args);
  const text = args.requiredText('text', MAX_TEXT);
  const path = `/issue/${key}/comment`;
  const made = await service.ask({ method: 'POST', path, body: { body: adfDoc(text) } }, 'commenting');
  const id = str(asRecord(made.body).id);
  const found = id ? await service.peek({ path: `${path}/${id}` }) : null;
  if (!found?.ok || !holds(adfText(asRecord(found.body).body), text))
    return unconfirmed(`Commented on ${key}`, 'reading the comment back did not show the same text', CHECK);
  const link = jiraLink(key);
  return proved(`Commented on ${key}, read back — ${link}`, {
    claim: `the comment is on ${key} in Jira, read back by id`,
    detail: link,
    sent: true,
  });
}

export const jiraTool = serviceTool({
  name: 'jira.issues',
  service: 'jira',
  args: '{ "action": "projects" | "search" | "read" | "create" | "comment", "project"?: "ENG", "issue"?: "ENG-12", "query"?: "…", "mine"?: true, "jql"?: "…", "summary"?: "…", "description"?: "…", "type"?: "Task", "text"?: "…", "limit"?: 25 }',
  reads: ['projects', 'search', 'read'],
  actions: { projects, search, read, create, comment },
});
