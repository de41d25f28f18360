// Whether words ask for the study teacher, and about what.
import { anyOf } from '../../text/word-sets.ts';
import { BRAND_AR, BRAND_EN, CONTINUES, PAUSE_MARKS, SEPARATOR, tidy } from './agent-name.ts';

export interface StudyCue {
  /** May be empty. */
  topic: string;
  cue: string;
}

const STUDY_NAME = [
  String.raw`(?:study|teacher|learning)\s+mode`,
  String.raw`${BRAND_EN}\s+teacher`,
  String.raw`(?:وضع|مود)\s+(?:ال)?${anyOf('مذاكرة, مذاكره, دراسة, دراسه, تعلم, تعليم')}`,
  String.raw`${anyOf('مدرس, معلم, استاذ, أستاذ')}\s+${BRAND_AR}`,
  String.raw`${BRAND_AR}\s+${anyOf('المدرس, المعلم')}`,
].join('|');

const STUDY_LEAD = new RegExp(
  String.raw`^(?:(?:hey|okay|ok|so|يا)[,\s]+)?(${STUDY_NAME})(?![\p{L}\p{N}])(${SEPARATOR})`,
  'iu',
);
const STUDY_TAIL = new RegExp(String.raw`[${PAUSE_MARKS}]+\s*(${STUDY_NAME})[\s.!?…]*$`, 'iu');

const VERBS = [
  'teach me(?: about| how to)?',
  'help me (?:study|learn|revise|review)(?: for)?',
  '(?:quiz|test) me(?: on)?',
  'study(?: with me)?(?: for)?',
  "let's study",
  'i want to (?:study|learn)',
  'tutor me(?: on| in)?',
  anyOf(
    'علمني, علّمني, عايز اتعلم, عاوز اتعلم, عايزة اتعلم, ذاكرلي, ذاكر معايا, ذاكر معي, خليني اذاكر, سمّعلي, سمعلي',
  ),
  String.raw`[اإأ]ختبرني(?:\s+في)?`,
].join('|');
const STUDY_VERB = new RegExp(
  String.raw`^(?:${anyOf('please, can you, could you, i want you to')}[, ]+)?(?:${VERBS})(?:[\s,،:]|$)`,
  'i',
);

const TOPIC_PREPOSITION = /^(?:on|about|for|في|عن)\s+/i;
const LETS_DO = /^let'?s\s+(?:do|study|learn)\s+/i;

function namedAtEnd(text: string): StudyCue | null {
  const match = STUDY_TAIL.exec(text);
  const topic = match ? tidy(text.slice(0, match.index)).replace(LETS_DO, '') : '';
  return topic ? { topic, cue: match?.[1] ?? '' } : null;
}

/** A verb such as "teach me" counts only in words that were `addressed` to the agent. */
export function readStudyCue(words: string, { addressed = false } = {}): StudyCue | null {
  const text = words.trim();
  const [lead, cue = '', separator = ''] = STUDY_LEAD.exec(text) ?? [];
  if (lead) {
    const rest = tidy(text.slice(lead.length));
    return separator.trim() || !CONTINUES.test(rest)
      ? { topic: rest.replace(TOPIC_PREPOSITION, ''), cue }
      : null;
  }
  const verb = addressed ? STUDY_VERB.exec(text)?.[0] : undefined;
  return namedAtEnd(text) ?? (verb ? { topic: tidy(text.slice(verb.length)), cue: verb.trim() } : null);
}
