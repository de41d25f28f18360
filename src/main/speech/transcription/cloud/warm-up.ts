// Opens the connection to the speech route while the user is still speaking.
import { lazy } from '../../../../shared/basics/lazy.ts';
import { setTimedHost } from '../../../core/net/connect/ledger.ts';
import { createWarmer } from '../../../core/net/warmer.ts';
import { bridgeUrl, groqTranscription } from '../../../core/routes/model-routes.ts';

function speechOrigin(): string {
  const { url, key } = groqTranscription();
  return key ? new URL(url).origin : '';
}

export const speechWarmer = lazy(() => createWarmer(speechOrigin));

export function warmConnection(): void {
  speechWarmer().preconnect();
}

/** Has a dictation's timing report count the connections to the speech route, and no others. */
export function timeSpeechConnections(): void {
  setTimedHost(new URL(bridgeUrl('asr')).hostname);
}
