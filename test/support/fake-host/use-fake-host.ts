// Gives every test of a file a fresh fake host with empty folders.
import { afterEach, beforeEach } from 'vitest';
import type { FakeHost } from './fake-host.ts';
import { installFakeHost } from './install.ts';

export function useFakeHost({ os }: { os?: NodeJS.Platform } = {}): () => FakeHost {
  let installed: ReturnType<typeof installFakeHost>;
  beforeEach(() => {
    installed = installFakeHost();
    if (os) installed.host.app.os = os;
  });
  afterEach(() => installed.remove());
  return () => installed.host;
}
