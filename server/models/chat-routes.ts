// Chat completions through the user's OpenAI-compatible provider, and the list of prompts they can expand.
import type { ChatRole } from '../../src/main/core/account/local-api/providers.ts';
import { DEFAULT_ROUTES } from '../../src/main/core/routes/route-table.ts';
import { PROMPTS_MISSING_HEADER } from '../../src/main/core/routes/server-prompts.ts';
import { asString } from '../../src/shared/basics/records.ts';
import type { ServerContext } from '../context.ts';
import { type ApiRequest, json, refuse, type Reply, type Route } from '../http/route.ts';
import { sendInDialect } from './dialect.ts';
import { expandMessages } from './expand.ts';
import { relay, whereToSet } from './relay.ts';

/** Failed Dependency. Callers retry a 5xx and read a 401 as a lost sign-in; this they show as it is. */
const NO_PROVIDER = 424;

function promptsMissing(references: string[]): Reply {
  const reply = refuse(422, `This server has no text for ${references.join(', ')}.`);
  return { ...reply, headers: { ...reply.headers, [PROMPTS_MISSING_HEADER]: references.join(',') } };
}

async function complete(route: ChatRole, request: ApiRequest, context: ServerContext): Promise<Reply> {
  const { language: provider, modelByRole } = context.providers();
  if (!provider) {
    const variables = 'DORVANE_LLM_URL, DORVANE_LLM_KEY and DORVANE_LLM_MODEL';
    return refuse(NO_PROVIDER, `No language model is set. ${whereToSet(variables)}`);
  }
  const call = await request.json();
  if (!Array.isArray(call.messages)) return refuse(400, 'A chat call needs a list of messages.');
  const { messages, missing } = expandMessages(call.messages, context.prompts);
  if (missing.length > 0) return promptsMissing(missing);

  const role = route === 'agent' && call.model === DEFAULT_ROUTES.agentPlanner ? 'planner' : route;
  const model = modelByRole[role] || provider.model || asString(call.model);
  return sendInDialect(`${provider.url} ${model}`, { ...call, model, messages }, (body) =>
    relay({
      provider,
      endpoint: '/chat/completions',
      contentType: 'application/json',
      body: JSON.stringify(body),
      signal: request.signal,
      misconfigured: NO_PROVIDER,
    }),
  );
}

function chatRoute(name: ChatRole): Route {
  return {
    method: 'POST',
    path: `/api/${name}`,
    access: 'agreed',
    answer: (request, context) => complete(name, request, context),
  };
}

export const CHAT_ROUTES: readonly Route[] = [
  chatRoute('cleanup'),
  chatRoute('agent'),
  {
    method: 'GET',
    path: '/api/prompts',
    access: 'signed-in',
    answer: (_request, { prompts }) => json({ keys: [...prompts.keys()] }),
  },
];
