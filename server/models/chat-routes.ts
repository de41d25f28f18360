// Chat completions through the user's OpenAI-compatible provider, and the list of prompts they can expand.
import type { ChatRoute } from '../../src/main/core/account/local-api/providers.ts';
import { PROMPTS_MISSING_HEADER } from '../../src/main/core/routes/server-prompts.ts';
import type { ServerContext } from '../context.ts';
import { type ApiRequest, json, refuse, type Reply, type Route } from '../http/route.ts';
import { personalTexts } from '../personal/instructions.ts';
import { type LibrarySkill, skillNames } from '../skills/skill-library.ts';
import { expandMessages } from './expand.ts';
import { noProvider, sendToModel } from './send-to-model.ts';

function promptsMissing(references: string[]): Reply {
  const reply = refuse(422, `This server has no text for ${references.join(', ')}.`);
  return { ...reply, headers: { ...reply.headers, [PROMPTS_MISSING_HEADER]: references.join(',') } };
}

async function complete(route: ChatRoute, request: ApiRequest, context: ServerContext): Promise<Reply> {
  if (!context.providers().language) return noProvider();
  const call = await request.json();
  if (!Array.isArray(call.messages)) return refuse(400, 'A chat call needs a list of messages.');
  const chosen = route === 'agent' ? skillsFor(request, context) : [];
  const personal = route === 'agent' ? personalTexts(context.recordsFolder) : undefined;
  const { messages, missing, hasSkills } = expandMessages(call.messages, context, chosen, personal);
  if (missing.length > 0) return promptsMissing(missing);

  const reply = await sendToModel(route, { ...call, messages }, context, request.signal);
  if (!hasSkills || reply.status >= 300) return reply;
  return { ...reply, headers: { ...reply.headers, 'x-dorvane-skills': skillNames(chosen) } };
}

/** By what the request is about, or, from its second turn on, those that the first was given. */
function skillsFor({ header }: ApiRequest, { skills }: ServerContext): LibrarySkill[] {
  const hints = header('x-dorvane-skill-hints').split(',').filter(Boolean);
  return skills.choose(hints, header('x-dorvane-skill-pin'));
}

function chatRoute(name: ChatRoute): Route {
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
