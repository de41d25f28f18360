// A spoken task waits until the agent has a browser. Its words are kept, and shown on the card with what they wait for.
import { said } from '../../../shared/language/said.ts';
import { agentHasHelper } from '../../abilities/browser/helper/status.ts';
import { lacksLanguageModel } from '../../core/account/local-api/process.ts';
import { logger } from '../../core/log/logger.ts';
import { openDorvanePage } from '../../core/windows/main-window.ts';
import { showHearing, tellKept } from './card-presence.ts';
import { keepWords } from './kept-requests.ts';

const TOLD_MS = 8000;

export const lacksBrowser = () => !agentHasHelper();

export function askForBrowser(): void {
  const line = lacksLanguageModel()
    ? said('Kept. Connect your browser and set up a language model, then press “Start”.')
    : said('Kept. Connect your browser, then press “Start”.');
  showHearing(line, TOLD_MS);
  openDorvanePage('/integrations/chrome');
}

export function keepForBrowser(words: string): void {
  logger('agent').info('a spoken task is kept — the browser helper is missing');
  keepWords(words);
  tellKept();
  askForBrowser();
}
