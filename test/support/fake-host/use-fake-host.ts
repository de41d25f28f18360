// Gives every test of a file a fresh fake host with empty folders.
import { rmSync } from 'node:fs';
import { afterAll, afterEach, beforeEach } from 'vitest';
import type { FakeHost } from './fake-host.ts';
import { installFakeHost, newFolder } from './install.ts';

export function useFakeHost({ os }: { os?: NodeJS.Platform } = {}): () => FakeHost {
  let installed: ReturnType<typeof installFakeHost>;
  const folders: string[] = [];
  beforeEach(() => {
    const folder = newFolder();
    folders.push(folder);
    installed = installFakeHost(folder);
    if (os) installed.host.app.os = os;
  });
  afterEach(() => installed.remove());
  // What a store still had to write in the background has made its folder anew.
  afterAll(() =>
    folders.forEach((folder) => rmSync(folder, { recursive: true, force: true, maxRetries: 5 })),
  );
  return () => installed.host;
}
