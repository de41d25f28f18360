// Google, set up for one test of the local API: a client in `server.env`, and a browser that agrees to everything.
import { onTestFinished, vi } from 'vitest';
import { call } from '../../../src/main/core/account/api-call.ts';
import { openableUrl } from '../../../src/main/core/net/addresses.ts';
import { readAnswer } from '../../../src/main/core/net/answers.ts';
import { asString } from '../../../src/shared/basics/records.ts';
import { setServerVariables } from '../local-api/data-folder.ts';
import type { TestApi } from '../local-api/install.ts';
import { type GoogleStandIn, startGoogleStandIn } from './google-stand-in.ts';

const GOOGLE_CLIENT = {
  DORVANE_GOOGLE_CLIENT_ID: 'client-1.apps.test',
  DORVANE_GOOGLE_CLIENT_SECRET: 'GOCSPX-secret',
};

export async function installGoogle({ host }: TestApi): Promise<GoogleStandIn> {
  const google = await startGoogleStandIn();
  for (const [name, value] of Object.entries(google.environment)) vi.stubEnv(name, value);
  setServerVariables(host.app.paths.userData, GOOGLE_CLIENT);
  onTestFinished(async () => {
    vi.unstubAllEnvs();
    await google.stop();
  });
  return google;
}

/** Goes through the consent as the user's browser would, and gives the page that it ends on. */
export async function agreeAtGoogle(query: string): Promise<Response> {
  const { url } = await readAnswer(await call(`/api/integrations/google/start?${query}`));
  return fetch(openableUrl(asString(url)));
}
