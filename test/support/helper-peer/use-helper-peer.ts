// Makes every test of a file or a group run "on Windows", with a ready scripted helper.
import { afterEach, beforeEach, vi } from 'vitest';
import { echoGate } from '../../../src/main/core/input/echo-gate.ts';
import {
  isContextAvailable,
  setHelperCommand,
  startWinContext,
} from '../../../src/main/core/win32/helper.ts';
import { platform } from '../../../src/platform/current.ts';
import { HelperPeer } from './helper-peer.ts';

/** Call it after `useFakeHost` or `useLocalApi`. */
export function useHelperPeer(): () => HelperPeer {
  let peer: HelperPeer;
  let restoreHelper: () => void;
  beforeEach(async () => {
    Object.assign(platform().app, { os: 'win32' });
    peer = new HelperPeer();
    restoreHelper = setHelperCommand(await peer.listen());
    startWinContext();
    await vi.waitUntil(isContextAvailable, { timeout: 20_000, interval: 5 });
  }, 25_000);
  afterEach(() => {
    restoreHelper();
    peer.close();
    echoGate.reset();
  });
  return () => peer;
}
