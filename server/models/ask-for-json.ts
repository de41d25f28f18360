// Asks the user's language model on the server's own behalf, for an answer in JSON.
import { Readable } from 'node:stream';
import { text } from 'node:stream/consumers';
import { replyText } from '../../src/main/core/routes/chat-answer.ts';
import { extractJson } from '../../src/main/core/routes/json-reply.ts';
import { parseJson } from '../../src/shared/basics/records.ts';
import type { ServerContext } from '../context.ts';
import { refuse, type Reply } from '../http/route.ts';
import { sendToModel } from './send-to-model.ts';

const MAX_TOKENS = 6000;
const BAD_GATEWAY = 502;

export async function askForJson(
  context: ServerContext,
  signal: AbortSignal,
  { prompt, content }: { prompt: string; content: unknown },
): Promise<{ value: unknown } | { refusal: Reply }> {
  const system = context.prompts.get(prompt);
  if (!system) return { refusal: refuse(BAD_GATEWAY, `This server has no text for ${prompt}.`) };
  const messages = [
    { role: 'system', content: system },
    { role: 'user', content },
  ];
  const call = { messages, temperature: 0, max_tokens: MAX_TOKENS };
  const reply = await sendToModel('agent', call, context, signal);
  if (reply.status >= 300) return { refusal: reply };
  const body = reply.body instanceof Readable ? await text(reply.body) : String(reply.body ?? '');
  const value = extractJson(replyText(parseJson(body)));
  return value === null
    ? { refusal: refuse(BAD_GATEWAY, 'The language model gave no answer that could be read.') }
    : { value };
}
