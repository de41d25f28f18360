// The brief of an ordinary clean-up, put together from the server's prompts for this format and script.
import { ARABIC_CHARACTER } from '../../../../shared/language/arabic.ts';
import type { FormatMode } from '../../../../shared/text/format-mode.ts';
import { serverPrompt } from '../../../core/routes/server-prompts.ts';
import { knownTermsFor } from './known-terms.ts';

const CORRECTION_SYSTEM_PROMPT = serverPrompt('cleanup-full', 2);
export const COMPACT_CORRECTION_PROMPT = serverPrompt('cleanup-compact', 3);
const ARABIC_CLEANUP_PROMPT = serverPrompt('cleanup-arabic', 1);

const FORMAT_GUIDANCE: Readonly<Record<FormatMode, string>> = {
  prose: serverPrompt('cleanup-format-prose', 1),
  bullets: serverPrompt('cleanup-format-bullets', 1),
  numbered: serverPrompt('cleanup-format-numbered', 1),
  checklist: serverPrompt('cleanup-format-checklist', 1),
  email: serverPrompt('cleanup-format-email', 1),
  code: serverPrompt('cleanup-format-code', 1),
  caption: serverPrompt('cleanup-format-caption', 1),
  literal: serverPrompt('cleanup-format-literal', 1),
};

function compactCorrectionPrompt(text: string): string {
  const terms = knownTermsFor(text);
  if (terms.length === 0) return COMPACT_CORRECTION_PROMPT;
  return [
    COMPACT_CORRECTION_PROMPT,
    '',
    'Known terms — Whisper writes these phonetically; write them properly:',
    ...terms.map((line) => `- ${line}`),
  ].join('\n');
}

/** Knowing the text lets the brief be the compact one, which the model reads sooner. */
export function correctionPrompt(
  formatMode: FormatMode,
  cue = '',
  languageRules = '',
  text?: string,
): string {
  const blocks = [
    text === undefined ? CORRECTION_SYSTEM_PROMPT : compactCorrectionPrompt(text),
    FORMAT_GUIDANCE[formatMode],
    languageRules,
    ARABIC_CHARACTER.test(text ?? '') ? ARABIC_CLEANUP_PROMPT : '',
  ];
  const brief = blocks.filter(Boolean).join('\n\n');
  if (!cue) return brief;
  return `${brief}\n\nThe speaker asked for this format out loud ("${cue}"). That request was addressed to the app, not to the reader: apply it, and do not include those words anywhere in the output.`;
}
