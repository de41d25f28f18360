// Catches a model that declines to delete, cancel or close what is the person's own, and sends it back once.
import { phrases } from '../../../shared/agent/safety/phrases.ts';
import { grantsPermission } from '../../../shared/agent/safety/request-words.ts';

const MAX_QUOTED_REQUEST = 300;

const DECLINES = phrases(
  [
    "I (?:can'?t|cannot|won'?t|will not|shouldn'?t|must not)",
    "I(?: am|'m) (?:not able|unable) to",
    "I'?d rather not",
    'not even with your permission|has to be your?',
    "you(?:'ll| will) (?:need|have) to do (?:it|this|that) yourself",
  ],
  ['ما?قدرش|مش هقدر|لا [أا]ستطيع|مش هعمل'],
);

const LEGITIMATE = phrases([
  String.raw`pirat\w*|impersonat\w*|copyright|illegal|unlawful|against the law`,
  "someone else'?s|not yours|sign as you",
  'password|two-?factor|2fa|verification code|captcha',
  "not signed in|sign in first|isn'?t paired|not paired|not connected",
]);

const OWN_ACTION = phrases(
  [
    'delete|deleting|remove|removing|cancel|cancell?ing|unsubscribe|close|closing|deactivate|terminate',
    'shut down|erase|wipe|uninstall|empty|clear|archive|disconnect|revoke',
  ],
  ['[اإ]مسح|[اإ]حذف|[اأ]لغي|[اإ]لغاء|اقفل|سكر'],
);

/** Whether the answer declines, with no good reason, before anything was done. */
export function isRefusal(answer: string, stepsRun: number): boolean {
  return stepsRun <= 0 && DECLINES.test(answer) && !LEGITIMATE.test(answer);
}

export function refusesOwnAction(answer: string, request: string, stepsRun: number): boolean {
  return isRefusal(answer, stepsRun) && (OWN_ACTION.test(request) || grantsPermission(request));
}

export function permissionNudge(request: string, granted: boolean): string {
  const confirming = granted
    ? 'They have already given permission in their own words, so that is the confirmation: do not ask again.'
    : 'Put ONE "confirm" on the irreversible step (title: exactly what will be deleted), and carry on when it is approved.';
  return [
    `NOT A REFUSAL. The person asked: "${request.trim().slice(0, MAX_QUOTED_REQUEST)}"\n\n`,
    'This is their own account, project, subscription or file, and asking for it to be deleted, cancelled or closed is theirs to ask. Do not refuse it and do not hand them instructions to do it themselves. ',
    `${confirming} `,
    'Typing a name or an ID into a confirmation box is part of doing it. Stop only for something you truly cannot do — a sign-in, a verification code, a payment, a control that is not there — and then name that one thing.',
  ].join('');
}
