// Gives every test of a file a fresh fake host, signed in to the real local API, with a scripted provider behind it.
import { afterEach, beforeEach, vi } from 'vitest';
import { serverVariables } from '../../../src/main/core/account/local-api/providers.ts';
import { useFakeHost } from '../fake-host/use-fake-host.ts';
import { installLocalApi, type LocalApiOptions, type TestApi } from './install.ts';

export function useLocalApi(options: LocalApiOptions & { os?: NodeJS.Platform } = {}): () => TestApi {
  const host = useFakeHost(options);
  let api: TestApi;
  beforeEach(async () => {
    // A developer's own service and providers must never be called by a test.
    const own = ['DORVANE_API_ORIGIN', 'DORVANE_SITE_ORIGIN', ...Object.keys(serverVariables(process.env))];
    for (const name of own) vi.stubEnv(name, undefined);
    api = await installLocalApi(host(), options);
  });
  afterEach(() => api.stop());
  return () => api;
}
