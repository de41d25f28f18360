// What live mode has done stands in the history, as a command does that was spoken in a dictation.
import { newId } from '../../../../shared/basics/ids.ts';
import type { ActionPlan } from '../../../../shared/commands/action-plan.ts';
import { logger } from '../../../core/log/logger.ts';
import { upsertTranscript } from '../../../core/store/data/history.ts';

export function keepInHistory(sentence: string, done: readonly ActionPlan[]): void {
  const [{ kind } = { kind: 'custom' }] = done;
  try {
    upsertTranscript({
      id: newId('transcript'),
      timestamp: new Date().toISOString(),
      rawText: sentence,
      correctedText: '',
      wordCount: 0,
      wpm: 0,
      appContext: '',
      styleUsed: '',
      formatMode: 'prose',
      intent: 'action',
      intentReason: 'live voice',
      action: { kind, label: done.map(({ label }) => label).join(' · '), ok: true },
    });
  } catch (error) {
    logger('history').error('could not save what live voice did:', error);
  }
}
