// Answers a question about Dorvane from the topics.
import { SETTINGS_PANES } from '../../../../shared/settings/panes.ts';
import type { Settings } from '../../../../shared/settings/settings.ts';
import { MAIN_PAGES } from '../pages.ts';
import { HELP } from './topics.ts';

const MAX_TOPICS = 3;

/** Everything, when the question names no topic. */
export function helpFor(question: string, settings: Settings): string {
  const asked = HELP.filter(({ words }) => words(question)).slice(0, MAX_TOPICS);
  const lines = (asked.length > 0 ? asked : HELP).map(({ topic, text }) => `${topic}: ${text(settings)}`);
  if (asked.length > 0) return lines.join('\n');
  const pages = MAIN_PAGES.map(({ label }) => label).join(', ');
  const panes = SETTINGS_PANES.map(({ title }) => title).join(', ');
  return `${lines.join('\n')}\n\nPages: ${pages}. Settings panes: ${panes}.`;
}
