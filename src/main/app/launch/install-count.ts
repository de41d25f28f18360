// Counts an install once, with a beacon that names no user, account or device.
import fs from 'node:fs';
import { platform } from '../../../platform/current.ts';
import { MINUTE_MS, SECOND_MS } from '../../../shared/basics/time.ts';
import { authHeader } from '../../core/account/api-call.ts';
import { apiOrigin } from '../../core/net/addresses.ts';
import { dataPath } from '../../core/store/data-folder.ts';

const MARKER_FILE = 'install-counted';
const BEACON_TIMEOUT_MS = 10 * SECOND_MS;
const RETRY_DELAYS_MS = [MINUTE_MS, 10 * MINUTE_MS];

/** A refusal counts as delivered: asking again would only be refused again. */
async function sendBeacon(): Promise<void> {
  const { version, os } = platform().app;
  const response = await fetch(`${apiOrigin()}/api/beacon`, {
    method: 'POST',
    headers: { 'content-type': 'text/plain;charset=UTF-8', 'user-agent': `Dorvane/${version} (${os})` },
    body: JSON.stringify({ k: 'install', p: '/app', v: version }),
    signal: AbortSignal.timeout(BEACON_TIMEOUT_MS),
  });
  await response.body?.cancel();
  if (response.status >= 500) throw new Error(`the beacon was answered with ${response.status}`);
}

/** Failures are silent. After the last retry, the next launch starts over. */
export async function countInstallOnce(retryDelaysMs = RETRY_DELAYS_MS): Promise<void> {
  const marker = dataPath(MARKER_FILE);
  if (fs.existsSync(marker)) return;
  try {
    // Whoever is signed in has been counted by that.
    if (Object.keys(authHeader()).length === 0) await sendBeacon();
    fs.writeFileSync(marker, new Date().toISOString());
  } catch {
    const [delayMs, ...later] = retryDelaysMs;
    if (delayMs !== undefined) setTimeout(() => void countInstallOnce(later), delayMs).unref();
  }
}
