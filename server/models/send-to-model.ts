// Sends one chat call to the user's provider, with the model that is set for its role.
import { answeringModel, type ChatRoute } from '../../src/main/core/account/local-api/providers.ts';
import { asString, type UnknownRecord } from '../../src/shared/basics/records.ts';
import { said } from '../../src/shared/language/said.ts';
import type { ServerContext } from '../context.ts';
import { refuse, type Reply } from '../http/route.ts';
import { sendInDialect } from './dialect.ts';
import { relay } from './relay.ts';

/** Failed Dependency. Callers retry a 5xx and read a 401 as a lost sign-in; this they show as it is. */
const NO_PROVIDER = 424;

export function noProvider(): Reply {
  return refuse(NO_PROVIDER, said('No language model is set. Choose one in Settings, then Agent.'));
}

export async function sendToModel(
  route: ChatRoute,
  call: UnknownRecord,
  context: ServerContext,
  signal: AbortSignal,
): Promise<Reply> {
  const providers = context.providers();
  const { language: provider } = providers;
  if (!provider) return noProvider();
  const { model } = answeringModel(providers, route, asString(call.model));
  return sendInDialect(`${provider.url} ${model}`, { ...call, model }, (body) =>
    relay({
      provider,
      endpoint: '/chat/completions',
      contentType: 'application/json',
      body: JSON.stringify(body),
      signal,
      misconfigured: NO_PROVIDER,
    }),
  );
}
