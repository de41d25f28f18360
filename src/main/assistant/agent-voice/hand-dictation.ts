// A finished dictation that turns out to be meant for the agent.
import { readSpokenCue } from '../../../shared/agent/spoken/route.ts';
import { notePossibleCorrection } from '../../core/telemetry/skill-ledger.ts';
import { routeOf, routeWords } from './route-words.ts';
import { studyTeacher } from './slots.ts';

/**
 * Answers the run that is asking, steers or continues the one that it belongs to, or starts a new one.
 * @public Nothing calls it yet
 */
export async function handDictationToAgent(text: string): Promise<void> {
  const said = text.trim();
  if (!said || studyTeacher.current?.(said, true)) return;
  const { followUp, text: words } = readSpokenCue(said);
  const aimed = { words, followUp, replyTo: null };
  const route = routeOf(aimed);
  notePossibleCorrection(route.kind === 'new' ? null : route.runId, words);
  await routeWords({ ...aimed, request: { trigger: 'other' } });
}
