// The signed-in user's record: reading it, consents, export and deletion.
import { readFile, rm } from 'node:fs/promises';
import path from 'node:path';
import { listFiles } from '../../src/main/core/archive/zip.ts';
import { withoutCopies } from '../../src/main/core/store/second-copy.ts';
import { parseJson } from '../../src/shared/basics/records.ts';
import type { ServerContext } from '../context.ts';
import { type ApiRequest, json, type Reply, type Route } from '../http/route.ts';

const FIELD_OF_CHOICE = { policy: 'policyAcknowledged', audio: 'audioConsent', dataset: 'datasetConsent' };

async function changeConsent(request: ApiRequest, { accounts }: ServerContext): Promise<Reply> {
  const choice = await request.json();
  const changes = Object.entries(FIELD_OF_CHOICE)
    .filter(([name]) => typeof choice[name] === 'boolean')
    .map(([name, field]) => [field, choice[name]]);
  return json(accounts.update(Object.fromEntries(changes)));
}

async function exportRecord(folder: string, name: string) {
  const bytes = await readFile(path.join(folder, name));
  const value = name.endsWith('.json') ? parseJson(bytes.toString()) : undefined;
  const content = value === undefined ? { base64: bytes.toString('base64') } : { value };
  return { kind: 'record', row: { name, ...content } };
}

async function exportAccount(
  _request: ApiRequest,
  { accounts, recordsFolder }: ServerContext,
): Promise<Reply> {
  const lines: unknown[] = [
    { kind: 'account', row: accounts.user() },
    ...accounts.devices().map((row) => ({ kind: 'device', row })),
  ];
  for (const name of withoutCopies(listFiles(recordsFolder)))
    lines.push(await exportRecord(recordsFolder, name));
  const body = lines.map((line) => `${JSON.stringify(line)}\n`).join('');
  return { status: 200, headers: { 'content-type': 'application/x-ndjson' }, body };
}

async function deleteAccount(
  _request: ApiRequest,
  { accounts, google, telegram, accessKeys, recordsFolder }: ServerContext,
): Promise<Reply> {
  await google.remove();
  await telegram.forget();
  accessKeys.forget();
  await rm(recordsFolder, { recursive: true, force: true });
  accounts.delete();
  return json({
    message: 'Your local account was deleted. Your history and settings are still on this computer.',
  });
}

export const ACCOUNT_ROUTES: readonly Route[] = [
  {
    method: 'GET',
    path: '/api/me',
    access: 'signed-in',
    answer: (_request, { accounts }) => json({ user: accounts.user() }),
  },
  { method: 'DELETE', path: '/api/me', access: 'signed-in', answer: deleteAccount },
  { method: 'POST', path: '/api/me/consent', access: 'signed-in', answer: changeConsent },
  { method: 'GET', path: '/api/me/export', access: 'signed-in', answer: exportAccount },
  // This server passes speech on and keeps none.
  { method: 'DELETE', path: '/api/me/audio', access: 'signed-in', answer: () => json({ removed: 0 }) },
];
