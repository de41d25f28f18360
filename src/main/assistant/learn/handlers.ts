// Bridge handlers of "Learn my job".
import type { Unsubscribe } from '../../../shared/basics/emitter.ts';
import { asRecord, requireString } from '../../../shared/basics/records.ts';
import { handle } from '../../core/bridge/handle.ts';
import { learnState, session } from './recording.ts';
import {
  discardLearnReview,
  dismissLearnDrafts,
  practiseProcedure,
  saveProcedure,
  scheduleProcedure,
  sendLearnReview,
} from './review.ts';
import { pauseLearning, startLearning, stopLearning } from './session.ts';

export function registerLearnHandlers(): Unsubscribe[] {
  return [
    handle('learn:state', () => learnState()),
    handle('learn:start', (options) => startLearning(asRecord(options))),
    handle('learn:stop', stopLearning),
    handle('learn:pause', (paused) => pauseLearning(paused === true)),
    handle('learn:review', () => session.stopped),
    handle('learn:drafts', () => session.drafts),
    handle('learn:send', (removed) => sendLearnReview(asRecord(removed))),
    handle('learn:save-skill', saveProcedure),
    handle('learn:schedule', scheduleProcedure),
    handle('learn:practise', (title) => practiseProcedure(requireString(title, 'The name of the procedure'))),
    handle('learn:discard', discardLearnReview),
    handle('learn:dismiss-drafts', dismissLearnDrafts),
  ];
}
