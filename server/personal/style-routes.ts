// What the program has learned of the user's manner, for the agent's prompts.
import { asCount, asRecord, asTrimmed } from '../../src/shared/basics/records.ts';
import { MAX_PROFILE_CHARS } from '../../src/shared/style/interview.ts';
import { effectivePersona, PERSONA_TRAIT_IDS, readOverrides } from '../../src/shared/style/persona.ts';
import type { ServerContext } from '../context.ts';
import { type ApiRequest, refuse, type Reply, type Route } from '../http/route.ts';
import { forgetStyle, keepPersona, keepStyle } from './style-store.ts';

const KEPT: Reply = { status: 204 };

async function savePersona(request: ApiRequest, { recordsFolder }: ServerContext): Promise<Reply> {
  const traits = readOverrides(asRecord((await request.json()).traits));
  if (PERSONA_TRAIT_IDS.some((trait) => traits[trait] === undefined))
    return refuse(400, 'A persona needs a known value for each of its traits.');
  keepPersona(recordsFolder, effectivePersona(null, traits));
  return KEPT;
}

async function saveStyle(request: ApiRequest, { recordsFolder }: ServerContext): Promise<Reply> {
  const { profile: given, samples, interview } = await request.json();
  const profile = asTrimmed(given);
  if (!profile || profile.length > MAX_PROFILE_CHARS)
    return refuse(400, `A writing voice is a text of at most ${MAX_PROFILE_CHARS} characters.`);
  keepStyle(recordsFolder, { profile, samples: asCount(samples), interview: asCount(interview) });
  return KEPT;
}

function removeStyle(_request: ApiRequest, { recordsFolder }: ServerContext): Reply {
  forgetStyle(recordsFolder);
  return KEPT;
}

export const STYLE_ROUTES: readonly Route[] = [
  { method: 'PUT', path: '/api/persona', access: 'signed-in', answer: savePersona },
  { method: 'PUT', path: '/api/style', access: 'signed-in', answer: saveStyle },
  { method: 'DELETE', path: '/api/style', access: 'signed-in', answer: removeStyle },
];
