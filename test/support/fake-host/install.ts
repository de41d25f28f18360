// Makes a fake host the running one. For benchmarks and child processes; tests call `useFakeHost`.
import { mkdtempSync, realpathSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { bridgeReceiver, removeAllHandlers } from '../../../src/main/core/bridge/handle.ts';
import { setPlatform } from '../../../src/platform/current.ts';
import { declaredSlots } from '../../../src/shared/basics/slot.ts';
import { hideCodingTools } from '../processes/coding-tools.ts';
import { FakeHost } from './fake-host.ts';

export function newFolder(): string {
  return realpathSync(mkdtempSync(path.join(tmpdir(), 'dorvane-test-')));
}

export function installFakeHost(folder = newFolder()): { host: FakeHost; remove: () => void } {
  const host = new FakeHost(folder);
  hideCodingTools();
  setPlatform(host);
  host.bridge.serve(bridgeReceiver);
  const remove = () => {
    host.dispose();
    removeAllHandlers();
    for (const slot of declaredSlots) slot.clear();
    rmSync(folder, { recursive: true, force: true, maxRetries: 5 });
  };
  return { host, remove };
}
