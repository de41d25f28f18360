// A text in the agent's voice, as a voice message in the chat. Notes are made one at a time, in the order asked.
import { errorMessage } from '../../../../shared/basics/errors.ts';
import { oneAtATime } from '../../../../shared/basics/in-turn.ts';
import { clamp } from '../../../../shared/basics/numbers.ts';
import { DEFAULT_VOICE } from '../../../../shared/speech/voices.ts';
import { logger } from '../../../core/log/logger.ts';
import { getSettings } from '../../../core/store/settings.ts';
import { noteUse } from '../../../core/telemetry/usage.ts';
import { voiceNoteClips } from '../../../speech/synthesis/speaking/clips.ts';
import { call, callQuietly } from '../relay/call.ts';
import { type EncodedNote, encodeVoiceNote } from './encode.ts';
import { joinClips, parseWav } from './samples.ts';
import { voiceScript } from './voice-script.ts';

const log = logger('telegram');

const MAX_VOICE_BYTES = 4 * 1024 * 1024;

const inTurn = oneAtATime();

/** Null when there is nothing to say, or no voice to say it in. */
async function makeVoiceNote(text: string): Promise<EncodedNote | null> {
  const script = voiceScript(text);
  if (!script) return null;
  const { agentVoiceName, agentVoiceSpeed } = getSettings();
  const clips = await voiceNoteClips(
    script,
    agentVoiceName || DEFAULT_VOICE,
    clamp(agentVoiceSpeed || 1, 0.8, 1.4),
  );
  const audio = joinClips(clips.map(({ wav }) => parseWav(Buffer.from(wav, 'base64'))));
  return audio && encodeVoiceNote(audio);
}

async function makeAndSend(text: string): Promise<boolean> {
  try {
    const note = await makeVoiceNote(text);
    if (!note || note.bytes.length > MAX_VOICE_BYTES) {
      noteUse('telegram', 'voice:none');
      return false;
    }
    callQuietly('typing', { action: 'record_voice' });
    const { ok } = await call('voice', {
      data: Buffer.from(note.bytes).toString('base64'),
      durationS: Math.max(1, Math.round(note.seconds)),
    });
    noteUse('telegram', `voice:${ok ? note.format : 'failed'}`);
    return ok;
  } catch (error) {
    log.warn(`could not make a voice note: ${errorMessage(error)}`);
    noteUse('telegram', 'voice:failed');
    return false;
  }
}

/** Never rejects. False when no note reached the chat. */
export function sendVoiceNote(text: string): Promise<boolean> {
  return inTurn(() => makeAndSend(text));
}
