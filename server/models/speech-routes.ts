// Speech to text, through the user's OpenAI-compatible provider.
import { answeringModel } from '../../src/main/core/account/local-api/providers.ts';
import { asString } from '../../src/shared/basics/records.ts';
import { said } from '../../src/shared/language/said.ts';
import type { ServerContext } from '../context.ts';
import { type ApiRequest, refuse, Refused, type Reply, type Route } from '../http/route.ts';
import { relay } from './relay.ts';

/** Not retried, and the recording is kept for the offline recogniser. */
const NO_PROVIDER = 501;

async function readForm(request: ApiRequest): Promise<FormData> {
  const headers = { 'content-type': request.header('content-type') };
  return new Response(new Uint8Array(await request.bytes()), { headers }).formData().catch(() => {
    throw new Refused(400, 'That request is not a form with a recording.');
  });
}

async function transcribe(request: ApiRequest, context: ServerContext): Promise<Reply> {
  const providers = context.providers();
  const { speech: provider } = providers;
  if (!provider)
    return refuse(NO_PROVIDER, said('No speech provider is set. Choose one in Settings, then Agent.'));
  const form = await readForm(request);
  form.set('model', answeringModel(providers, 'asr', asString(form.get('model'))).model);
  // Encoded whole, because some providers refuse an upload that does not state its length.
  const encoded = new Response(form);
  return relay({
    provider,
    endpoint: '/audio/transcriptions',
    contentType: encoded.headers.get('content-type') ?? '',
    body: await encoded.bytes(),
    signal: request.signal,
    misconfigured: NO_PROVIDER,
  });
}

export const SPEECH_ROUTES: readonly Route[] = [
  { method: 'POST', path: '/api/asr', access: 'agreed', answer: transcribe },
];
