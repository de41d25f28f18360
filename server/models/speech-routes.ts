// Speech to text, through the user's OpenAI-compatible provider.
import { FormData } from 'undici';
import type { ServerContext } from '../context.ts';
import { type ApiRequest, refuse, Refused, type Reply, type Route } from '../http/route.ts';
import { relay, whereToSet } from './relay.ts';

/** Not retried, and the recording is kept for the offline recogniser. */
const NO_PROVIDER = 501;

async function readForm(request: ApiRequest): Promise<FormData> {
  const headers = { 'content-type': request.header('content-type') };
  const parts = await new Response(new Uint8Array(await request.bytes()), { headers })
    .formData()
    .catch(() => {
      throw new Refused(400, 'That request is not a form with a recording.');
    });
  const form = new FormData();
  for (const [name, value] of parts) form.append(name, value);
  return form;
}

async function transcribe(request: ApiRequest, context: ServerContext): Promise<Reply> {
  const provider = context.providers().speech;
  if (!provider) {
    const variables = 'DORVANE_ASR_URL, DORVANE_ASR_KEY and DORVANE_ASR_MODEL';
    return refuse(NO_PROVIDER, `No speech provider is set. ${whereToSet(variables)}`);
  }
  const body = await readForm(request);
  if (provider.model) body.set('model', provider.model);
  const { signal } = request;
  return relay({ provider, endpoint: '/audio/transcriptions', body, signal, misconfigured: NO_PROVIDER });
}

export const SPEECH_ROUTES: readonly Route[] = [
  { method: 'POST', path: '/api/asr', access: 'agreed', answer: transcribe },
];
