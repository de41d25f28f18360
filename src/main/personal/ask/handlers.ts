// What the pages ask of Ask.
import type { Unsubscribe } from '../../../shared/basics/emitter.ts';
import { handle } from '../../core/bridge/handle.ts';
import { privacyScoped } from '../../core/store/incognito.ts';
import { readSpokenQuestion } from './spoken-question.ts';

export function registerAskHandlers(): Unsubscribe[] {
  return [handle('ask:dictate', privacyScoped(readSpokenQuestion))];
}
