// Actions that reach the physical or financial world: a phone call, a hire, a payment. Whether one may go ahead
// at all, and what proof is wanted afterwards.
import { roundTo } from '../../basics/numbers.ts';
import { localDayKey } from '../../basics/time.ts';
import { liesAt } from '../../browser/lies-at.ts';
import type { RealWorldSettings } from '../../settings/blocks.ts';
import type { StepPhrase } from '../step-texts.ts';
import { amountIn } from './press.ts';
import { phrases, standingAlone } from './phrases.ts';
import { ESCROW_PLATFORMS, hostOf, isEscrowPlatform } from './real-world-settings.ts';

export type RealWorldKind = 'call' | 'hire' | 'payment';

export interface RealWorldAction {
  description: string;
  /** The address of the page in front. */
  page: string | null;
  /** What the page says will be due, in any currency. */
  total?: string;
  /** Whether the person's wallet holds a payment card, as far as that can be told. */
  walletHasCard?: boolean;
}

/** Dollars approved so far. */
export interface Spent {
  task: number;
  month: number;
}

export type GateDecision =
  /** `notes` are what the card says of it. */
  | { allowed: true; amount: number | null; notes: readonly StepPhrase[] }
  | { allowed: false; amount: number | null; reason: string };

export const UNPRICED: StepPhrase = { text: 'Nothing there tells how much it costs.' };
const SAVED_PAYMENT: StepPhrase = {
  text: 'Your wallet holds no card, so this is charged to whatever the site has saved.',
};

const HIRE = [
  phrases([
    'hire|hiring',
    'send (?:an |the )?offer',
    'award (?:the )?(?:job|contract|project|gig)',
    'fund (?:the )?milestone',
    'accept (?:the |this )?(?:proposal|bid)',
    'order (?:the |this )?gig',
  ]),
  standingAlone(['وظّ?ف|اعتمد العرض|ادفع المرحلة']),
];
const CALL = [
  phrases([
    '(?:place|make|start) (?:a )?call|(?:phone|voice) call|dial',
    String.raw`call (?:\+?\d[\d\s-]{5,}|him|her|them)`,
    'call the (?:restaurant|clinic|shop|store|office|hotel|number|doctor|salon|company|support line)',
  ]),
  standingAlone(['اتصل|كلّم|كلم تليفونيا|رن على']),
];
const PAYMENT = [
  phrases([
    'pays?|paying|payment|purchase|buy|buying|(?<!\\bgit (?:[^ ]+ ){0,3})check ?out|donate|wire',
    'place (?:the |an |my )?order|order now|transfer (?:money|funds)|send money',
  ]),
  standingAlone(['ادفع|اشتري|اشترِ|حوّل فلوس|(?:ال)?(?:دفع|شراء|سداد)']),
];

const NUMBER = String.raw`(?:\d{1,3}(?:,\d{3})+|\d+)(?:\.\d{1,2})?`;
const AMOUNT = new RegExp(String.raw`(?:\$|USD) ?(${NUMBER})|(?<!\d)(${NUMBER}) ?(?:USD|dollars?)\b`, 'i');

/** What makes an amount another one than was read: "$1.5k", "$2 million", "$1 250", "$1.500". */
const GOES_ON = /^(?:[.,]?\d| \d{3}\b| ?(?:k|m|bn?|thousand|million|billion)\b)/i;

const PROOFS: Record<RealWorldKind, { wanted: string; named: RegExp[] }> = {
  payment: {
    wanted: 'the receipt or order number, or in "seen" the exact words of the page that it went through',
    named: [
      phrases(
        [
          'receipt|order (?:number|no|id)|confirmation (?:number|code)',
          'transaction (?:id|number)|reference (?:number|no)|invoice number',
        ],
        ['رقم (?:الطلب|العملية|التأكيد)|إيصال'],
      ),
      /\b(?:order|confirmation|invoice) #|# ?[a-z\d-]{4,}/i,
    ],
  },
  hire: {
    wanted: 'the contract or offer on the platform, with the money in escrow',
    named: [
      phrases(
        [
          'contract (?:id|number|started|created)|offer (?:sent|accepted)|milestone (?:funded|created)|escrow',
        ],
        ['العقد|الضمان|المرحلة ممولة'],
      ),
      /\bcontract #/i,
    ],
  },
  call: {
    wanted: 'that the call ended and what was said or agreed',
    named: [
      phrases(
        ['call (?:ended|lasted|finished|completed)|hung up|they said|agreed|no answer|voicemail'],
        ['انتهت المكالمة|ردّوا|لم يرد|اتفقنا'],
      ),
      /\blasted \d/i,
    ],
  },
};

const matches = (patterns: RegExp[], text: string) => patterns.some((pattern) => pattern.test(text));

export function realWorldKind(text: string): RealWorldKind | null {
  if (matches(HIRE, text)) return 'hire';
  if (matches(CALL, text)) return 'call';
  return matches(PAYMENT, text) ? 'payment' : null;
}

/** The first amount written in US dollars. Null when there is none, or when it cannot be told for certain. */
export function amountUsd(text: string): number | null {
  const found = AMOUNT.exec(text);
  if (!found || GOES_ON.test(text.slice(found.index + found[0].length))) return null;
  return Number((found[1] ?? found[2] ?? '').replaceAll(',', ''));
}

export function realWorldGate(
  kind: RealWorldKind,
  action: RealWorldAction,
  settings: RealWorldSettings,
  spent: Spent,
): GateDecision {
  const said = `${action.description} ${action.total ?? ''}`;
  const amount = amountUsd(said);
  const allow = (...notes: StepPhrase[]): GateDecision => ({ allowed: true, amount, notes });
  const refuse = (reason: string): GateDecision => ({ allowed: false, amount, reason });

  if (kind === 'call') {
    return settings.callAccount
      ? allow({
          text: 'The call is made from {account}.',
          values: { account: settings.callAccount },
        })
      : refuse(
          'Phone calls are not turned on: the calling account has not been set up in Settings → Agent → Real-world actions. Tell the person, and offer the number and what to say instead.',
        );
  }
  const notHere = kind === 'hire' && hireRefusal(hostOf(action.page), settings.marketplaces);
  if (notHere) return refuse(notHere);

  const { left, task, month, spend } = spendLeft(settings, spent);
  if (amount !== null && amount > left) {
    return refuse(
      `That is $${amount.toFixed(2)}, over the spend cap. ${spend} Do not pay it; tell the person and ask them to raise the cap if they want it.`,
    );
  }
  const paidBy = kind === 'payment' && action.walletHasCard === false ? [SAVED_PAYMENT] : [];
  if (amount === null && !amountIn(said)) return allow(UNPRICED, ...paidBy);
  const still = (cap: number) => (cap - (amount ?? 0)).toFixed(2);
  return allow(
    {
      text:
        amount === null
          ? 'The limit on what Dorvane may spend is in dollars, and was not applied to this. ${task} are left for this task, and ${month} for this month.'
          : 'After that, ${task} are left of what Dorvane may spend on this task, and ${month} this month.',
      values: { task: still(task), month: still(month) },
    },
    ...paidBy,
  );
}

function hireRefusal(host: string | null, marketplaces: string[]): string | null {
  if (marketplaces.length === 0) {
    return 'Hiring is not turned on: no marketplace account has been set up in Settings → Agent → Real-world actions. Tell the person, and list the candidates instead.';
  }
  if (!host || !isEscrowPlatform(host)) {
    return `Hiring happens only on platforms that hold the money in escrow (${ESCROW_PLATFORMS.join(', ')}). ${host ?? 'This page'} is not one of them. Do not hire or pay anyone outside them.`;
  }
  if (marketplaces.some((domain) => liesAt(host, domain))) return null;
  return `There is no account set up for ${host}. Use one of: ${marketplaces.join(', ')}.`;
}

function spendLeft({ capPerTaskUsd, capPerMonthUsd }: RealWorldSettings, spent: Spent) {
  // In whole cents, so that an amount equal to what is left is not refused over a rounding error.
  const task = roundTo(Math.max(0, capPerTaskUsd - spent.task), 2);
  const month = roundTo(Math.max(0, capPerMonthUsd - spent.month), 2);
  const spend = `Spend left: $${task.toFixed(2)} for this task (cap $${capPerTaskUsd}), $${month.toFixed(2)} this month (cap $${capPerMonthUsd}).`;
  return { left: Math.min(task, month), task, month, spend };
}

/** What sends an answer back to the model, or null when it names proof for every kind. */
export function unverifiedRealWorld(answer: string, kinds: Iterable<RealWorldKind>): string | null {
  const missing = [...new Set(kinds)]
    .map((kind) => PROOFS[kind])
    .filter(({ named }) => !matches(named, answer));
  if (missing.length === 0) return null;
  const wanted = missing.map((proof) => proof.wanted).join('; ');
  return `Before saying this is done, check it on screen and name the proof: ${wanted}. If it did not go through, say so plainly.`;
}

/** "YYYY-MM", in local time. */
export function monthKey(time: number): string {
  return localDayKey(new Date(time)).slice(0, 7);
}
