// The files that came with the linked chat's messages.
import { asRecord, asString } from '../../../src/shared/basics/records.ts';
import type { ServerContext } from '../../context.ts';
import { type ApiRequest, Refused, type Reply, type Route } from '../../http/route.ts';
import { reasonOf, resultOf } from './bot-api.ts';

async function file(request: ApiRequest, { telegram }: ServerContext): Promise<Reply> {
  const fileId = asString((await request.json()).fileId);
  const bot = await telegram.open();
  if (!bot?.holdsFile(fileId)) throw new Refused(404, 'No message that waits has such a file.');
  const answer = await bot.api.ask('getFile', { file_id: fileId }, request.signal);
  const path = asString(asRecord(resultOf(answer)).file_path);
  if (!path) throw new Refused(502, `Telegram does not give the file: ${reasonOf(answer)}.`);
  return {
    status: 200,
    headers: { 'content-type': 'application/octet-stream' },
    body: await bot.api.download(path, request.signal),
  };
}

export const TELEGRAM_ROUTES: readonly Route[] = [
  { method: 'POST', path: '/api/telegram/file', access: 'signed-in', answer: file },
];
