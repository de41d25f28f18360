// A report as text, as a voice note or as both; and the files that go with it.
import { basename } from 'node:path';
import { telegramTextOn } from '../../../../shared/telegram/phone-settings.ts';
import { serviceCall } from '../../../abilities/connections/calls/service-call.ts';
import { getSettings } from '../../../core/store/settings.ts';
import { say, type SayOptions } from '../relay/say.ts';
import { sendsAsPhoto } from '../routing/files.ts';
import { sendVoiceNote } from '../voice/voice-note.ts';

interface SentReply {
  textId: number | null;
  voiceSent: boolean;
}

/** Nobody is left without the report: when no voice note can be sent, the text goes. */
export async function sendTelegramReply(text: string, options: SayOptions): Promise<SentReply> {
  const settings = getSettings();
  const mode = settings.telegramVoiceMode ?? 'text';
  if (!telegramTextOn(settings)) {
    if (await sendVoiceNote(text)) return { textId: null, voiceSent: true };
    return { textId: await say(text, options), voiceSent: false };
  }
  const textId = await say(text, options);
  return { textId, voiceSent: mode === 'both' && (await sendVoiceNote(text)) };
}

export async function sendFile(path: string): Promise<boolean> {
  const variables = { name: basename(path), photo: sendsAsPhoto(path) };
  const { ok } = await serviceCall('telegram', { operation: 'document', variables, file: path }).catch(
    () => ({ ok: false }),
  );
  return ok;
}
