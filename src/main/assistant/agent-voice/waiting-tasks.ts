// A spoken task waits until the agent has a browser, and by then a model too. Its words are kept, and shown on the card
// with what they wait for.
import { onlySteers } from '../../../shared/agent/spoken/answers.ts';
import { type Said, said } from '../../../shared/language/said.ts';
import { agentHasHelper } from '../../abilities/browser/helper/status.ts';
import { lacksLanguageModel } from '../../core/account/local-api/process.ts';
import { logger } from '../../core/log/logger.ts';
import { openBehind, openDorvanePage, type PageRoute } from '../../core/windows/main-window.ts';
import { barStatus } from '../../dictation/session/surroundings.ts';
import { giveAlarmKeyboard } from '../../personal/notes/alarm/ringer.ts';
import { showHearing, tellKept } from './card-presence.ts';
import { keepWords } from './kept-requests.ts';

const TOLD_MS = 8000;

export const lacksBrowser = () => !agentHasHelper();

function missingLine(): Said | null {
  const lacksModel = lacksLanguageModel();
  if (!lacksBrowser()) return lacksModel ? said('Kept. Set up a language model, then press “Start”.') : null;
  return lacksModel
    ? said('Kept. Connect your browser and set up a language model, then press “Start”.')
    : said('Kept. Connect your browser, then press “Start”.');
}

/** Leads to what a kept task still waits for, with `open`, and tells whether there is anything. */
function askForMissing(open: (route: PageRoute) => void): boolean {
  const line = missingLine();
  if (!line) return false;
  showHearing(line, TOLD_MS);
  open(lacksBrowser() ? '/integrations/chrome' : '/settings/agent');
  return true;
}

/** For a press of the button that starts it. */
export const showMissing = () => askForMissing(openDorvanePage);

/** For somebody who holds the agent's key after they have passed the browser by. */
export function tellNoBrowser(): void {
  if (!giveAlarmKeyboard()) barStatus(said('Connect your browser under Integrations first'), 'failed');
}

export function keepForBrowser(words: string): void {
  if (onlySteers(words)) return showHearing(said('There is nothing to stop'), TOLD_MS);
  logger('agent').info('a spoken task is kept — the browser helper is missing');
  keepWords(words);
  tellKept();
  askForMissing(openBehind);
}
