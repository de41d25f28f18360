// Nothing calls it yet: hands the agent a finished dictation that is meant for it.
import { readSpokenCue } from '../../../shared/agent/spoken/route.ts';
import { routeWords } from './route-words.ts';
import { studyTeacher } from './slots.ts';

/**
 * Answers the run that is asking, steers or continues the one that it belongs to, or starts a new one.
 * @public Nothing calls it yet
 */
export async function handDictationToAgent(text: string): Promise<void> {
  const said = text.trim();
  if (!said || studyTeacher.current?.(said, true)) return;
  const { followUp, text: words } = readSpokenCue(said);
  await routeWords({ words, followUp, replyTo: null, request: { trigger: 'other' } });
}
