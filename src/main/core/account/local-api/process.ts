// Runs the local product API in a worker process, and starts it again should it end.
import path from 'node:path';
import { platform } from '../../../../platform/current.ts';
import type { LocalSetUp } from '../../../../shared/account/account.ts';
import type { Unsubscribe } from '../../../../shared/basics/emitter.ts';
import { errorMessage } from '../../../../shared/basics/errors.ts';
import { backOff, MINUTE_MS, type Timer, within } from '../../../../shared/basics/time.ts';
import { EXTENSION_FOLDER } from '../../../../shared/browser/protocol.ts';
import { said, type Said } from '../../../../shared/language/said.ts';
import { isLoopbackHost } from '../../../../shared/mcp/loopback.ts';
import { logger } from '../../log/logger.ts';
import { setLocalApiOrigin, usesLocalApi } from '../../net/addresses.ts';
import { proxyInForce } from '../../net/register.ts';
import { fileSetAside, unsaved } from '../../store/file-troubles.ts';
import { onKeyOpened } from '../../store/install-key.ts';
import { deriveKey } from '../../store/sealed.ts';
import { confirmDate } from '../../store/sure-date.ts';
import { WorkerClient } from '../../workers/client.ts';
import { borrowSignIn, returnSignIn, signInIsLocked } from '../credentials.ts';
import { deviceId } from '../device.ts';
import { signInKey } from '../sign-in/pending.ts';
import { syncSoon } from '../sync-poll.ts';
import { tellOfEndedKeys } from './ended-keys.ts';
import type { LocalApiNotice, LocalApiWorker } from './protocol.ts';
import { isSecretVariable, readProviders, serverVariables } from './providers.ts';
import { providersNow } from './providers-now.ts';

const log = logger('server');

const START_TIMEOUT_MS = 30_000;
const FIRST_RESTART_MS = 250;

let worker: WorkerClient<LocalApiWorker, LocalApiNotice> | undefined;
let restart: Timer | undefined;
let failuresInARow = 0;
let stopWaiting: Unsubscribe | undefined;
let secrets: Record<string, string> = {};

/** Every child process inherits the environment, the agent's shell among them. So the secrets leave it. */
export function withholdServerSecrets(): void {
  for (const [name, value] of Object.entries(serverVariables(process.env))) {
    if (!isSecretVariable(name)) continue;
    secrets[name] = value;
    delete process.env[name];
  }
}

/** What the environment sets, which wins over `server.env`. */
export function serverEnvironment(): Record<string, string> {
  return { ...secrets, ...serverVariables(process.env) };
}

export function withheldSecrets(): string[] {
  return Object.values(secrets);
}

/** Null when a hosted service is in use, which brings its own providers. */
export function localSetUp(): LocalSetUp | null {
  if (!usesLocalApi()) return null;
  const { speech, language } = readProviders(platform().app.paths.userData, serverVariables(process.env));
  return { speech: speech !== null, language: language !== null };
}

/** Nobody has chosen a language model, so that trying again does not help. */
export const lacksLanguageModel = () => localSetUp()?.language === false;

/** `sentence` says that the model failed. */
export function modelFailure(sentence: Said): Said {
  return lacksLanguageModel()
    ? said('No language model is set. Choose one in Settings, then Agent.')
    : sentence;
}

/** A speech provider on this computer needs no network. */
export function speechReachable(): boolean {
  if (platform().network.isOnline()) return true;
  return isLoopbackHost(URL.parse(providersNow()?.speech?.url ?? '')?.hostname ?? '');
}

/** Resolves once the API answers, or has failed and will be tried again. Starts nothing for a hosted API. */
export async function startLocalApi(): Promise<void> {
  withholdServerSecrets();
  if (!usesLocalApi() || worker) return;
  // It began without what connected services granted, and with a sign-in that was only lent.
  stopWaiting ??= onKeyOpened(() => {
    returnSignIn();
    endWorker();
    void launch();
  });
  await launch();
}

export function stopLocalApi(): void {
  stopWaiting?.();
  stopWaiting = undefined;
  endWorker();
  secrets = {};
  failuresInARow = 0;
}

function endWorker(): void {
  clearTimeout(restart);
  worker?.stop();
  worker = undefined;
  setLocalApiOrigin(null);
}

async function launch(): Promise<void> {
  const { userData, root } = platform().app.paths;
  const launchedAt = Date.now();
  const client = new WorkerClient<LocalApiWorker, LocalApiNotice>('local-api');
  worker = client;

  function tryAgain(reason: string): void {
    if (worker !== client) return;
    endWorker();
    if (Date.now() - launchedAt > MINUTE_MS) failuresInARow = 0;
    const delay = backOff(failuresInARow++, FIRST_RESTART_MS, MINUTE_MS);
    log.error(`the local API is down (${reason}); starting it again in ${delay}ms`);
    restart = setTimeout(() => void launch(), delay).unref();
  }

  client.onNotice((notice) => {
    if (notice === 'arrival') syncSoon(0);
    else if (notice === 'keys ended') tellOfEndedKeys();
    else if (notice === 'date agreed') confirmDate();
    else if ('unsaved' in notice) unsaved.emit(notice.unsaved);
    else fileSetAside.emit(notice.setAside);
  });
  client.onExit((code) => tryAgain(`exit code ${code}`));
  try {
    const options = {
      dataFolder: userData,
      promptsFolder: path.join(root, 'server', 'prompts'),
      skillsFolder: path.join(root, 'server', 'skills', 'library'),
      extensionFolder: path.join(root, EXTENSION_FOLDER),
      deviceId: deviceId(),
      signInKey,
      grantsKey: deriveKey('local-api/grants')?.toString('base64') ?? null,
      environment: serverEnvironment(),
      needsSignIn: signInIsLocked(),
    };
    const { origin, lent } = await client.request('start', options, START_TIMEOUT_MS);
    if (lent) borrowSignIn({ token: lent.token, expiresAt: null, account: lent.user });
    setLocalApiOrigin(origin);
    log.info(`the local API listens on ${origin}`);
    // A proxy that is known by now is in force before the first call. A slow look-up holds nothing up.
    const sharing = shareProxy(client);
    if (await within(0, proxyInForce(), null)) await sharing;
  } catch (error) {
    tryAgain(errorMessage(error));
  }
}

/** The worker makes the calls to providers, and has no way of its own to ask the system for a proxy. */
async function shareProxy(client: WorkerClient<LocalApiWorker, LocalApiNotice>): Promise<void> {
  const settings = await proxyInForce();
  if (!settings || worker !== client) return;
  await client
    .request('useProxy', settings)
    .catch((error: unknown) => log.warn('the local API could not use the proxy:', errorMessage(error)));
}
