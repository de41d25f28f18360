// The writing voice as the text that a writing task gets.
import { MAX_PROFILE_CHARS } from '../../../../shared/style/interview.ts';
import { cutText } from '../../../../shared/text/cut.ts';
import { quotedList } from '../../../../shared/text/strings.ts';
import type { VoiceProfile } from './measure.ts';

const MIN_TEXTS = 3;

const percent = (share: number) => `${Math.round(share * 100)}%`;

function languageLine({ arabic, latin, franco, mixed }: VoiceProfile): string[] {
  const parts = [
    arabic >= 0.1 && `Arabic script ${percent(arabic)}`,
    latin >= 0.1 && `English or other Latin-script ${percent(latin)}`,
    franco >= 0.05 &&
      `Franco-Arabic (Arabic in Latin letters and digits, like "3ayez", "7elw") ${percent(franco)}`,
  ].filter(Boolean);
  if (parts.length === 0) return [];
  const mixing = mixed >= 0.15 ? `; ${percent(mixed)} of their texts mix scripts mid-sentence` : '';
  return [`- Language: ${parts.join(', ')}${mixing}.`];
}

function sentencesLine({ wordsPerSentence }: VoiceProfile): string {
  const manner = wordsPerSentence <= 9 ? ' (short, chatty)' : ' (long, explanatory)';
  const isTelling = wordsPerSentence <= 9 || wordsPerSentence >= 20;
  return `- Sentences: about ${wordsPerSentence} words each${isTelling ? manner : ''}.`;
}

function capitalsLine({ latin, franco, lowercaseStarts }: VoiceProfile): string[] {
  if (latin + franco < 0.1) return [];
  if (lowercaseStarts >= 0.6) return ['- Capitals: usually starts sentences in lower case.'];
  if (lowercaseStarts >= 0.3) return ['- Capitals: mixes lower and upper case starts.'];
  return ['- Capitals: starts sentences with a capital.'];
}

function exclamations(perSentence: number): string {
  if (perSentence >= 0.2) return 'many exclamation marks';
  return perSentence >= 0.05 ? 'some exclamation marks' : 'few exclamation marks';
}

function punctuationLine({ exclamationsPerSentence, questionShare, ellipsis }: VoiceProfile): string {
  const habits = [
    exclamations(exclamationsPerSentence),
    questionShare >= 0.2 && 'asks a lot of questions',
    ellipsis && 'uses "..." often',
  ];
  return `- Punctuation: ${habits.filter(Boolean).join(', ')}.`;
}

function emojiLine({ emojiPer100Words, topEmoji }: VoiceProfile): string {
  if (emojiPer100Words < 0.5) return '- Emoji: rarely or never.';
  const favourites = topEmoji.length > 0 ? `, mostly ${topEmoji.join(' ')}` : '';
  return `- Emoji: about ${emojiPer100Words} per 100 words${favourites}.`;
}

function listLine(what: string, entries: readonly string[], write = quotedList): string[] {
  return entries.length > 0 ? [`- ${what}: ${write(entries)}.`] : [];
}

/** Empty while there are too few texts to tell. */
export function profileText(voice: VoiceProfile): string {
  if (voice.texts < MIN_TEXTS) return '';
  const { samples, texts, words } = voice;
  const lines = [
    ...languageLine(voice),
    sentencesLine(voice),
    ...capitalsLine(voice),
    punctuationLine(voice),
    emojiLine(voice),
    ...listLine('Laughs as', voice.laughs, (laughs) => laughs.join(', ')),
    ...listLine('Opens with', voice.greetings),
    ...listLine('Signs off with', voice.signOffs),
    ...listLine('Words and phrases they use a lot', voice.phrases),
    ...(samples.length > 0
      ? [
          '- Lines in their own words (for the voice only, never to copy):',
          ...samples.map((line) => `  > ${line}`),
        ]
      : []),
    `(Measured from ${texts} of their own texts, ${words} words.)`,
  ];
  return cutText(lines.join('\n'), MAX_PROFILE_CHARS);
}
