// Puts the real local API and a scripted provider behind a fake host. For benchmarks; tests call `useLocalApi`.
import { listenLocalApi } from '../../../server/local-api.ts';
import { deviceId } from '../../../src/main/core/account/device.ts';
import { signInKey } from '../../../src/main/core/account/sign-in/pending.ts';
import { syncSoon } from '../../../src/main/core/account/sync-poll.ts';
import { setLocalApiOrigin } from '../../../src/main/core/net/addresses.ts';
import { resetTransfers } from '../../../src/main/core/net/transfer-budget.ts';
import { resetPromptCompat } from '../../../src/main/core/routes/prompt-compat.ts';
import { resetRoutes } from '../../../src/main/core/routes/route-table.ts';
import { deriveKey } from '../../../src/main/core/store/sealed.ts';
import type { Account } from '../../../src/shared/account/account.ts';
import type { FakeHost } from '../fake-host/fake-host.ts';
import { shippedPrompts, shippedSkills } from '../prompts.ts';
import { type ProviderChoice, seedProviders, seedSignIn } from './data-folder.ts';
import { type ScriptedProvider, startScriptedProvider } from './scripted-provider.ts';

export interface LocalApiOptions extends ProviderChoice {
  /** False starts signed out. */
  signedIn?: boolean;
  account?: Partial<Account>;
}

export interface TestApi {
  host: FakeHost;
  provider: ScriptedProvider;
  /** What the server can expand. Delete a prompt to play an older server. */
  prompts: Map<string, string>;
  origin: string;
  /** As when the program is started again: what the server only held in memory is gone. */
  restart(): Promise<void>;
  /** Stops the server and the provider; a test may do so early, to be offline. */
  stop(): Promise<void>;
}

export async function installLocalApi(host: FakeHost, options: LocalApiOptions = {}): Promise<TestApi> {
  const dataFolder = host.app.paths.userData;
  const provider = await startScriptedProvider();
  seedProviders(dataFolder, provider, options);
  if (options.signedIn !== false) seedSignIn(dataFolder, host.encryption, options.account);

  const prompts = new Map(shippedPrompts());
  const start = async () => {
    const started = await listenLocalApi({
      dataFolder,
      deviceId: deviceId(),
      signInKey,
      environment: {},
      grantsKey: deriveKey('local-api/grants')?.toString('base64') ?? null,
      prompts,
      onArrival: () => syncSoon(0),
      skills: shippedSkills(),
    });
    setLocalApiOrigin(started.origin);
    return started;
  };
  let server = await start();
  resetPromptCompat();
  resetRoutes();
  resetTransfers();

  let stopping: Promise<unknown> | undefined;
  return {
    host,
    provider,
    prompts,
    get origin() {
      return server.origin;
    },
    async restart() {
      await server.close();
      server = await start();
    },
    async stop() {
      await (stopping ??= Promise.all([server.close(), provider.close()]));
    },
  };
}
