// Access for assistants outside the program: their own door, the keys to it, and what the program answers them with.
import { Readable } from 'node:stream';
import { asCount, asRecord, asString, asTrimmed, isRecord } from '../../src/shared/basics/records.ts';
import { readScopes } from '../../src/shared/team/claude-access.ts';
import type { ServerContext } from '../context.ts';
import { type ApiRequest, json, refuse, type Reply, type Route } from '../http/route.ts';

const IN_ADDRESS = '/mcp/u/';
const KEYS = '/api/mcp/tokens/';
const JOBS = '/api/mcp/jobs/';
const PASSED_ON = ['accept', 'content-type', 'mcp-protocol-version', 'mcp-session-id'];

/** A key opens this door alone, and no other token does. */
async function mcp(request: ApiRequest, context: ServerContext): Promise<Reply> {
  const { pathname } = request.url;
  const token = pathname.startsWith(IN_ADDRESS) ? pathname.slice(IN_ADDRESS.length) : request.token;
  const key = context.accounts.user() ? context.accessKeys.find(token) : undefined;
  if (!key) return refuse(401, 'Dorvane does not know this access key. It may have expired or been revoked.');

  const headers = PASSED_ON.flatMap((name) => {
    const value = request.header(name);
    return value ? [[name, value] as [string, string]] : [];
  });
  const body = new Uint8Array(await request.bytes());
  const { answerMcp } = await import('./mcp-server.ts');
  // Without the path, which may hold the key.
  const asked = new Request(new URL('/mcp', request.url), { method: 'POST', headers, body });
  const answer = await answerMcp(asked, key, context);
  return {
    status: answer.status,
    headers: Object.fromEntries(answer.headers),
    ...(answer.body && { body: Readable.from(answer.body) }),
  };
}

/** There are no sessions to listen to or to end. */
function onlyPost(): Reply {
  const { headers, ...reply } = refuse(405, 'Only POST is answered here.');
  return { ...reply, headers: { ...headers, allow: 'POST' } };
}

async function makeKey(request: ApiRequest, { accessKeys }: ServerContext): Promise<Reply> {
  const { label, scopes, days } = await request.json();
  const token = accessKeys.make({
    label: asTrimmed(label).slice(0, 60) || 'Claude',
    scopes: readScopes(scopes),
    days: asCount(days),
  });
  return token ? json({ token }) : refuse(409, 'There are too many access keys. Revoke one first.');
}

function revokeKey({ url }: ApiRequest, { accessKeys }: ServerContext): Reply {
  return accessKeys.revoke(url.pathname.slice(KEYS.length))
    ? json({ ok: true })
    : refuse(404, 'There is no such access key.');
}

/** `<id>` takes the answer of a job, and `<id>/progress` what it waits for. */
async function hearOfJob(request: ApiRequest, { jobDesk }: ServerContext): Promise<Reply> {
  const [id = '', about] = decodeURIComponent(request.url.pathname.slice(JOBS.length)).split('/');
  const { ok, text, data } = await request.json();
  const known =
    about === 'progress'
      ? jobDesk.report(id, asString(text))
      : jobDesk.answer(id, {
          ok: ok === true,
          text: asString(text),
          ...(isRecord(data) && { data: asRecord(data) }),
        });
  return known ? json({ ok: true }) : refuse(404, 'Nobody waits for that job.');
}

export const ASSISTANT_ROUTES: readonly Route[] = [
  { method: 'POST', path: '/mcp', access: 'anyone', answer: mcp },
  { method: 'POST', path: `${IN_ADDRESS}*`, access: 'anyone', answer: mcp },
  { method: 'ANY', path: '/mcp', access: 'anyone', answer: onlyPost },
  { method: 'ANY', path: `${IN_ADDRESS}*`, access: 'anyone', answer: onlyPost },
  {
    method: 'GET',
    path: '/api/mcp/tokens',
    access: 'signed-in',
    answer: (_request, { accessKeys }) => json({ tokens: accessKeys.list() }),
  },
  { method: 'POST', path: '/api/mcp/tokens', access: 'signed-in', answer: makeKey },
  { method: 'DELETE', path: `${KEYS}*`, access: 'signed-in', answer: revokeKey },
  // Any program on this computer could approve a sign-in, so apps have none here.
  { method: 'GET', path: '/api/mcp/apps', access: 'signed-in', answer: () => json({ apps: [] }) },
  {
    method: 'GET',
    path: '/api/mcp/activity',
    access: 'signed-in',
    answer: (_request, { accessKeys }) => json({ activity: accessKeys.activity() }),
  },
  {
    method: 'GET',
    path: '/api/mcp/jobs',
    access: 'signed-in',
    answer: (_request, { accessKeys, jobDesk }) =>
      json({ active: accessKeys.list().length > 0, jobs: jobDesk.take() }),
  },
  { method: 'POST', path: `${JOBS}*`, access: 'signed-in', answer: hearOfJob },
];
