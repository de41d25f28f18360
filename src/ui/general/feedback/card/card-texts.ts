// The feedback card's texts that depend on why it opened and on how a send ended.
import type { CardSendResult, FeedbackShow, SentCode } from '../../../../shared/feedback/card.ts';
import { isRunTrigger, type FeedbackTag, type FeedbackTrigger } from '../../../../shared/feedback/report.ts';
import { phrase } from '../../../kit/language/phrase.ts';

export const NOT_SENT = phrase('That did not send. Try again in a moment.');
export const NO_DICTATION = phrase('Sign in to Dorvane to use dictation here. You can still type.');

export const TAG_LABELS: Readonly<Record<FeedbackTag, string>> = {
  problem: phrase('Problem'),
  idea: phrase('Idea'),
  love: phrase('Love it'),
};

export const REFUSALS: Readonly<Record<Exclude<CardSendResult['code'], SentCode>, string>> = {
  empty: phrase('Say or type a few words first.'),
  'signed-out': phrase('Sign in first. Feedback is filed against your Dorvane account.'),
  'not-saved': NOT_SENT,
};

export const THANKS: Readonly<Record<SentCode, { title: string; line: string; shownMs: number }>> = {
  sent: { title: phrase('Sent. Thank you.'), line: phrase('We read every one of these.'), shownMs: 1800 },
  'sent-without-screenshot': {
    title: phrase('Sent. Thank you.'),
    line: phrase('The screenshot could not be attached.'),
    shownMs: 4000,
  },
  queued: {
    title: phrase('Saved. Thank you.'),
    line: phrase('Saved. It will send when you sign in.'),
    shownMs: 4000,
  },
};

export function titleFor(trigger: FeedbackTrigger): string {
  if (trigger === 'run-failed') return phrase("Sorry, that one didn't work. What went wrong?");
  if (trigger === 'run-stopped') return phrase('You stopped that one. Anything we should know?');
  return phrase("How's Dorvane working for you?");
}

/** The key writes where the keyboard's focus is, which a card that comes by itself does not take. */
export function hintFor({ automatic, hotkeyMode }: FeedbackShow): string {
  if (automatic) return phrase("Problems, ideas, anything you'd add.");
  return hotkeyMode === 'toggle'
    ? phrase("Press {key} and just say it — problems, ideas, anything you'd add.")
    : phrase("Hold {key} and just say it — problems, ideas, anything you'd add.");
}

/** `{system}` is "Windows" or "Linux". */
export function whatIsSent(trigger: FeedbackTrigger): string {
  return isRunTrigger(trigger)
    ? phrase(
        'Your words and tag, which prompt asked, your Dorvane and {system} versions, the app language, and how that task ended with the names of the steps that failed — not what it was doing or what it saw. A screenshot only if you tick the box.',
      )
    : phrase(
        'Your words and tag, which prompt asked, your Dorvane and {system} versions, the app language and which feature you used last. A screenshot only if you tick the box. Nothing else from what you were doing.',
      );
}
