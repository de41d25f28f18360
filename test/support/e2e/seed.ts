// Fills a desktop's data folder before the program starts, with the program's own stores.
import { flushDataNow } from '../../../src/main/core/store/data/data-file.ts';
import { readMarker, writeMarker } from '../../../src/main/shell/updates/marker.ts';
import { createEncryption } from '../../../src/platform/chromium/desktop/encryption.ts';
import { setPlatform } from '../../../src/platform/current.ts';
import { FakeHost } from '../fake-host/fake-host.ts';
import type { Desktop } from './desktop.ts';

/** Runs `write` in this process, on a fake host that shares the desktop's folders and encryption key. */
export async function seed(desktop: Desktop, write: () => unknown): Promise<void> {
  const host = new FakeHost(desktop.folder);
  // Not the developer's own keyring.
  process.env.DBUS_SESSION_BUS_ADDRESS = 'disabled:';
  Object.assign(host.encryption, createEncryption(desktop.userData));
  setPlatform(host);
  // Settings without a note of the last version run would make this launch look like an update.
  const marker = readMarker();
  writeMarker({ ...marker, lastRunVersion: marker.lastRunVersion ?? host.app.version });
  await write();
  flushDataNow();
  host.dispose();
}
