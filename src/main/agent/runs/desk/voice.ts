// What the desk says aloud, and when it keeps quiet.
import { RUN_FAILURES } from '../../../../shared/agent/tasks/run-failures.ts';
import { cachedCall } from '../../../../shared/basics/cached-call.ts';
import { wordedBy } from '../../../core/store/interface-words.ts';
import { getSettings } from '../../../core/store/settings.ts';
import { speechLink, type SpeechLink } from '../../loop/links.ts';
import { desktopLink } from '../slots.ts';
import { deskEntry, type DeskEntry } from './desk.ts';

/** For how long the answer to "is something playing?" is reused. */
const PLAYING_FRESH_MS = 4000;

const somethingPlays = cachedCall(
  async () =>
    (await desktopLink.current?.mediaStatus().catch(() => null))?.status.toLowerCase() === 'playing',
  PLAYING_FRESH_MS,
);

/** What Dorvane itself says of a run is heard in the language in which the card shows it. */
export const inWords = wordedBy(RUN_FAILURES);

function voice(): SpeechLink | undefined {
  return getSettings().agentVoice === false ? undefined : speechLink.current;
}

export function speakResult(text: string): void {
  const { agentVoiceName, agentVoiceDetail } = getSettings();
  const speech = voice();
  speech?.speak(speech.trimForDetail(text, agentVoiceDetail), agentVoiceName || undefined, {
    priority: true,
  });
}

/** A status line is not worth talking over the person's music, or waiting its turn for. */
export async function speakStatus(entry: DeskEntry, text: string): Promise<void> {
  if (entry.quiet || !voice() || (await somethingPlays.get()) || entry.quiet) return;
  voice()?.speak(text, getSettings().agentVoiceName || undefined, { drop: true });
}

/** The run has put something on, and would only talk over it. */
export function quietenRun(runId: string): void {
  const entry = deskEntry(runId);
  if (!entry || entry.quiet) return;
  entry.quiet = true;
  speechLink.current?.stopSpeaking();
}
