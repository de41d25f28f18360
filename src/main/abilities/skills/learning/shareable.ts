// Takes out of a text what belongs to its user alone, before it leaves a run for a lesson, a recipe or the server.
// Every repeat has a limit or an anchor: a run's texts can be long, and come from anywhere.
import { cutText } from '../../../../shared/text/cut.ts';

const DEFAULT_CHARS = 300;
const HEAL_CHARS = 600;

type Replacement = readonly [pattern: RegExp, by: string];

/** What was quoted was typed or read: a message, a name, a search. */
const QUOTED = /["“”][^"“”]{0,400}["“”]/g;
const PERSONAL: readonly Replacement[] = [
  // A link's path can name a document or hold a key, and what stands before its host can be a password.
  [/(\bhttps?:\/\/)(?:[^\s/@]*@)?([^\s/?#]+)[/?#]\S*/gi, '$1$2'],
  [/\b[a-z]:[\\/]users[\\/](?:[^\\/:*?"<>|\r\n]{1,64}(?=[\\/])|[^\\/\s"]+)/gi, 'C:\\Users\\[user]'],
  [/\+?\d[\d\s().-]{7,}\d/g, '[number]'],
];

/** The beginnings of the keys of well-known services. */
const KEY_PREFIX = String.raw`(?:[sp]k|rk)[-_]|gh[pousr]_|github_pat_|xox[abeprs]-|xapp-|AIza|gsk_`;
const SECRETS: readonly Replacement[] = [
  [/(?<![\w.%+-])[\w.%+-]+@[\w-]+(?:\.[\w-]+)+/g, '[email]'],
  [new RegExp(String.raw`\b(?:${KEY_PREFIX})[\w-]{12,}`, 'g'), '[secret]'],
  [/(?<![\w-])[\w-]{32,}/g, '[token]'],
  [/\d{9,}/g, '[number]'],
];

function replaceAll(text: string, replacements: readonly Replacement[]): string {
  return replacements.reduce((changed, [pattern, by]) => changed.replace(pattern, by), text);
}

/** For a text whose punctuation is about to go: an address or a key could not be told from its words any more. */
export function dropSecrets(text: string): string {
  return replaceAll(text, SECRETS).replace(/\[(?:email|secret|token|number)\]/g, ' ');
}

export function redactForHeal(text: string, limit = HEAL_CHARS): string {
  return cutText(replaceAll(text, SECRETS), limit);
}

/** For what stays on this computer, where 'click "…"' would teach nobody anything. */
export function keepable(text: string, limit: number): string {
  return redactForHeal(replaceAll(text, PERSONAL), limit).trim();
}

export function shareable(text: string | null | undefined, limit = DEFAULT_CHARS): string {
  return keepable((text ?? '').replace(QUOTED, '"…"'), limit);
}
