// Puts the real local API and a scripted provider behind a fake host. For benchmarks; tests call `useLocalApi`.
import { listenLocalApi } from '../../../server/local-api.ts';
import { deviceId } from '../../../src/main/core/account/device.ts';
import { setLocalApiOrigin } from '../../../src/main/core/net/addresses.ts';
import { resetTransfers } from '../../../src/main/core/net/transfer-budget.ts';
import { resetPromptCompat } from '../../../src/main/core/routes/prompt-compat.ts';
import { resetRoutes } from '../../../src/main/core/routes/route-table.ts';
import { deriveKey } from '../../../src/main/core/store/sealed.ts';
import type { Account } from '../../../src/shared/account/account.ts';
import type { FakeHost } from '../fake-host/fake-host.ts';
import { shippedPrompts } from '../prompts.ts';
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
  /** Stops the server and the provider; a test may do so early, to be offline. */
  stop(): Promise<void>;
}

export async function installLocalApi(host: FakeHost, options: LocalApiOptions = {}): Promise<TestApi> {
  const dataFolder = host.app.paths.userData;
  const provider = await startScriptedProvider();
  seedProviders(dataFolder, provider, options);
  if (options.signedIn !== false) seedSignIn(dataFolder, host.encryption, options.account);

  const prompts = new Map(shippedPrompts());
  const { origin, close } = await listenLocalApi({
    dataFolder,
    deviceId: deviceId(),
    environment: {},
    grantsKey: deriveKey('local-api/grants')?.toString('base64') ?? null,
    prompts,
  });
  setLocalApiOrigin(origin);
  resetPromptCompat();
  resetRoutes();
  resetTransfers();

  let stopping: Promise<unknown> | undefined;
  const stop = async () => {
    await (stopping ??= Promise.all([close(), provider.close()]));
  };
  return { host, provider, prompts, origin, stop };
}
