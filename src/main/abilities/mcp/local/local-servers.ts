// Starts the user's own tool servers as programs of this computer, learns what they offer, and calls their tools.
import { errorMessage } from '../../../../shared/basics/errors.ts';
import { sentenceOf } from '../../../../shared/basics/failures.ts';
import { asRecord, asString, type UnknownRecord } from '../../../../shared/basics/records.ts';
import { MINUTE_MS, SECOND_MS } from '../../../../shared/basics/time.ts';
import { fillPlaceholders, joined, type Said, said } from '../../../../shared/language/said.ts';
import type { McpServerConfig } from '../../../../shared/settings/blocks.ts';
import { slugFor } from '../../../../shared/mcp/identity.ts';
import { logger } from '../../../core/log/logger.ts';
import { offerOf, usableEntries, usableTools } from '../cards/server-offer.ts';
import { exploreServer } from '../cards/cards.ts';
import { builtinFor } from '../launch/builtins.ts';
import { type LaunchPlan, resolve } from '../launch/launch-plan.ts';
import { type ServerProcess, startCommand, startInWorker } from '../launch/server-process.ts';
import { greeting } from '../servers/greeting.ts';
import { offerTools, withdrawTools } from '../servers/offers.ts';
import { readPages } from '../servers/pages.ts';
import { explainStderr } from './explain-stderr.ts';
import { StdioClient } from './stdio-client.ts';
import { localServers, type McpLocalServer, unstartable } from './table.ts';

const log = logger('mcp');

const HANDSHAKE_TIMEOUT_MS = 20 * SECOND_MS;
const CALL_TIMEOUT_MS = MINUTE_MS;
const MAX_INSTRUCTIONS = 2000;
const MAX_ERROR_LINES = 40;

/** The starts under way. One that was stopped before its process ran must not run it after all. */
const starting = new Map<string, symbol>();

function start(slug: string, plan: Extract<LaunchPlan, { ok: true }>): ServerProcess {
  const [entry = '', ...args] = plan.args;
  return plan.host
    ? startInWorker(entry, args, `dorvane-mcp-${slug}`)
    : startCommand(plan.command, plan.args, plan);
}

/** Resolves when the server is ready or has failed. Never rejects. */
export async function startLocal(config: McpServerConfig): Promise<void> {
  const slug = slugFor(config);
  const turn = Symbol(slug);
  starting.set(slug, turn);
  const plan = await resolve(config);
  if (starting.get(slug) !== turn) return;
  starting.delete(slug);
  if (!plan.ok) {
    unstartable.set(slug, plan.reason);
    log.warn(`${slug}: not started — ${fillPlaceholders(plan.reason)}`);
    return;
  }
  let process: ServerProcess;
  try {
    process = start(slug, plan);
  } catch (error) {
    unstartable.set(slug, errorMessage(error));
    log.warn(`${slug}: could not start:`, error);
    return;
  }
  const server = watch(slug, config, process);
  try {
    await shakeHands(slug, server);
  } catch (error) {
    server.error = sentenceOf(error);
    log.warn(`${slug}: handshake failed — ${errorMessage(error)}`);
  }
}

function watch(slug: string, config: McpServerConfig, process: ServerProcess): McpLocalServer {
  const client = new StdioClient(
    process,
    {
      timedOut: (method, seconds) =>
        said('{name} did not answer "{method}" within {seconds}s', { name: slug, method, seconds }),
      refused: (error) => JSON.stringify(error),
    },
    (error) => log.warn(`${slug}: could not write to stdin:`, error),
  );
  const server: McpLocalServer = {
    config,
    process,
    client,
    error: null,
    instructions: null,
    tools: [],
    resources: [],
    prompts: [],
    offered: 0,
  };
  // Two starts at once leave one server: the later.
  const before = localServers.get(slug);
  before?.client.failAll('shutting down');
  void before?.process.kill();
  localServers.set(slug, server);

  const lastLines: string[] = [];
  process.errors?.setEncoding('utf8').on('data', (chunk: string) => {
    const text = chunk.trimEnd();
    if (!text) return;
    logger(`mcp:${slug}`).info(text);
    lastLines.push(...text.split(/\r?\n/));
    lastLines.splice(0, lastLines.length - MAX_ERROR_LINES);
  });
  process.onError((error) => {
    server.error = String(error);
    log.warn(`${slug}:`, error);
  });
  process.onExit((code) => {
    log.info(`${slug} exited (${code ?? 'no code'})`);
    const why = stopMessage(slug, code, lastLines);
    server.error ??= why;
    client.failAll(why);
    server.offered = 0;
    if (localServers.get(slug) === server) withdrawTools(slug);
  });
  return server;
}

function stopMessage(name: string, code: number | null, lines: readonly string[]): Said {
  const line = explainStderr(lines);
  if (line) return said('{name} stopped: {line}', { name, line });
  return joined([
    code === null
      ? said('{name} stopped before it answered.', { name })
      : said('{name} stopped before it answered (exit {code}).', { name, code }),
    said('It printed nothing, which usually means the command it runs is not on this machine.'),
  ]);
}

async function shakeHands(slug: string, server: McpLocalServer): Promise<void> {
  const { client, config } = server;
  const info = asRecord(
    await client.request('initialize', greeting('Dorvane', '0.3.0'), HANDSHAKE_TIMEOUT_MS),
  );
  client.notify('notifications/initialized');
  server.instructions = asString(info.instructions).slice(0, MAX_INSTRUCTIONS) || null;

  const list = (key: 'tools' | 'resources' | 'prompts') =>
    readPages(key, (cursor) =>
      client.request(`${key}/list`, cursor ? { cursor } : undefined, HANDSHAKE_TIMEOUT_MS),
    );
  const capabilities = asRecord(info.capabilities);
  server.tools = usableTools(await list('tools'));
  if (capabilities.resources)
    server.resources = usableEntries(await list('resources').catch(() => []), 'uri');
  if (capabilities.prompts) server.prompts = usableEntries(await list('prompts').catch(() => []), 'name');
  // It may have been stopped, or have ended, meanwhile.
  if (localServers.get(slug) !== server || !server.process.isRunning) return;

  server.offered = offerTools(slug, config, server).length;
  log.info(`${slug}: ${server.offered} tools`);
  if (!builtinFor(config)) void exploreServer(offerOf(config, server, server.instructions)).catch(() => {});
}

/** Ends the server with everything that it has started. */
export async function stopLocal(slug: string, why: string): Promise<void> {
  starting.delete(slug);
  const server = localServers.get(slug);
  if (!server) return;
  localServers.delete(slug);
  withdrawTools(slug);
  server.client.failAll(why);
  await server.process.kill();
}

export async function stopLocals(): Promise<void> {
  starting.clear();
  await Promise.all([...localServers.keys()].map((slug) => stopLocal(slug, 'shutting down')));
}

/** Rejects with the reason when the server is gone or does not answer. */
export function askLocal(
  slug: string,
  method: string,
  params: UnknownRecord,
  signal?: AbortSignal,
): Promise<unknown> {
  const server = localServers.get(slug);
  if (!server) return Promise.reject(new Error(`${slug} is not running`));
  return server.client.request(method, params, CALL_TIMEOUT_MS, signal);
}
