// Small pieces from which tools build the text that they hand to the model.
import { fillPlaceholders, said, type Said } from '../../../shared/language/said.ts';

export const MAX_OBSERVATION = 6000;

export function clip(text: string, max = MAX_OBSERVATION): string {
  if (text.length <= max) return text;
  return `${text.slice(0, max)}\n…(${text.length - max} more characters not shown)`;
}

/** The text under its title, or nothing when it is blank. */
export function label(title: string, text: string): string {
  // How far its first line is set in may matter: " M" and "M " are two things to git.
  const lines = text.trimEnd().replace(/^\s*\n/, '');
  return lines ? `${title}:\n${lines}\n` : '';
}

/** "45s", "12 min", "1h 5m", for a card in any language. */
export function saidDuration(seconds: number): Said {
  if (seconds < 60) return said('{seconds}s', { seconds: Math.round(seconds) });
  const minutes = Math.round(seconds / 60);
  return minutes < 60
    ? said('{minutes} min', { minutes })
    : said('{hours}h {minutes}m', { hours: Math.floor(minutes / 60), minutes: minutes % 60 });
}

export const formatDuration = (seconds: number) => fillPlaceholders(saidDuration(seconds));
