// The language that a user with several enabled nearly always dictates in, told by the script of recent texts.
import { languageInfo } from '../language/languages.ts';
import { lettersOf, scriptShare } from '../language/scripts.ts';

const HABIT_WINDOW = 30;
const HABIT_MIN_SAMPLES = 8;
const HABIT_SHARE = 0.9;
const MIN_LETTERS = 8;
const MAIN_SCRIPT_SHARE = 0.6;

/** Nobody gets the vote of a text in a script that two enabled languages share. */
function voteOf(text: string, enabled: readonly string[]): string | undefined {
  const fitting = enabled.filter((code) => {
    const script = languageInfo(code)?.scripts[0];
    return script !== undefined && scriptShare(text, script) > MAIN_SCRIPT_SHARE;
  });
  return fitting.length === 1 ? fitting[0] : undefined;
}

/** `texts` are newest first. Empty when there is no such habit. */
export function habitLanguage(texts: readonly string[], enabled: readonly string[]): string {
  if (enabled.length < 2) return '';
  const votes = texts
    .slice(0, HABIT_WINDOW)
    .filter((text) => lettersOf(text).length >= MIN_LETTERS)
    .map((text) => voteOf(text, enabled));
  if (votes.length < HABIT_MIN_SAMPLES) return '';
  return (
    enabled.find((code) => votes.filter((vote) => vote === code).length / votes.length >= HABIT_SHARE) ?? ''
  );
}
