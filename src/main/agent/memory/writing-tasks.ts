// What counts as writing in the user's name. Such a task gets a placeholder, which the model route fills with the
// user's writing voice.
import { answerOr } from '../../../shared/basics/attempt.ts';
import { Slot } from '../../../shared/basics/slot.ts';
import { routeSentinel } from '../../core/routes/server-prompts.ts';

const STYLE_SENTINEL = routeSentinel('style');

/** Whether the server holds the user's writing voice. */
export const voiceReady = new Slot<() => boolean>('voiceReady');

const WRITING =
  'write|draft|reply|respond|answer|text|message|dm|post|tweet|caption|comment|e-?mail|script|bio|thread|announce|pitch|follow[ -]?up';
const TOWARDS = 'to|for|on|in|about|back|him|her|them|my|an?|the|this';
const PLATFORM = 'linkedin|instagram|facebook|twitter|tiktok|whatsapp|messenger|telegram|slack';
const PIECE = 'post|reply|message|dm|caption|comment|write|answer';

const WRITING_TASK = new RegExp(
  [
    String.raw`\b(?:${WRITING})\b.{0,60}?\b(?:${TOWARDS})\b`,
    String.raw`\b(?:${PLATFORM})\b.{0,40}?\b(?:${PIECE})\b`,
    String.raw`\b(?:${PIECE})\b.{0,40}?\b(?:${PLATFORM})\b`,
    String.raw`\bas me\b|\bas if (?:it|i) (?:was|were) me\b`,
    String.raw`\bin my (?:voice|style|tone)\b|\blike i (?:talk|write|speak)\b`,
    'اكتب|إكتب|رد\\s|ردّ|رُد|ابعت|إبعت|بوست|منشور|كابشن|تعليق|سكريبت|رسالة|ايميل|إيميل|بأسلوبي|بطريقتي|زي ما بكتب',
  ].join('|'),
  'i',
);

export function isWritingTask(task: string): boolean {
  return WRITING_TASK.test(task);
}

/** For the end of the memory block. */
export function styleSentinelFor(task: string, force = false): string {
  const isReady = answerOr(() => voiceReady.current?.(), false);
  return isReady && (force || isWritingTask(task)) ? `\n\n${STYLE_SENTINEL}` : '';
}
