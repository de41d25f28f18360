// Technical names that the recogniser writes by sound, and that a model may not know. A prompt lists only those its text
// seems to hold.
import { wholeWords } from '../../../../shared/text/phrases.ts';

const KNOWN_TERMS: readonly (readonly [heard: RegExp, line: string])[] = [
  [
    wholeWords('grog|grok|groq|grock'),
    'Groq (the LPU cloud) — heard as "Grog", "Grock". Grok, the xAI model, stays Grok.',
  ],
  [/\bwh?ispe?r ?flow\b/i, 'Wispr Flow (the dictation product) — heard as "Whisper Flow".'],
  [wholeWords('wispr|wisper'), 'Whisper (the speech model) — heard as "Wispr", "wisper".'],
  [/\bdor ?va(?:ne|in)s?\b/i, 'Dorvane (this app) — heard as "Dor vane", "Dorvain".'],
  [/\b(?:g[bp]t[ -]*o\.?s\.?s|gbtos)\b/i, 'gpt-oss-20b, gpt-oss-120b — heard as "GBT OSS", "gbtos".'],
  [wholeWords('claude|clode|cloud code'), 'Claude'],
];

const CAPITALISED = 'AI API JSON LLM LPU SaaS URL UI UX CSS HTML SDK CLI MCP npm'.split(' ');

export function knownTermsFor(text: string): string[] {
  const lines = KNOWN_TERMS.filter(([heard]) => heard.test(text)).map(([, line]) => line);
  const fixed = CAPITALISED.filter((word) => wholeWords(word).test(text));
  return fixed.length > 0 ? [...lines, `Written exactly as: ${fixed.join(', ')}.`] : lines;
}
