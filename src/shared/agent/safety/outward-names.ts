// Whether a press acts on others, spends money or cannot be taken back. It is judged by what it does, as far as the page
// tells: what only opens an address can be called "Post office opening hours", but a script is taken at its word.
import { ACT_WORDS, OUTWARD_NAMES, OUTWARD_NAMES_ANYWHERE } from './act-words.ts';
import { exactly, occurrences, opening, phrases } from './phrases.ts';

/**
 * "looks": it opens an address, as a plain link or a search does, or shows what is there, as a tab or a menu does.
 * "chooses": it picks something in a form that has still to be sent. Anything else sends a form, or runs a script.
 */
export type PressKind = 'looks' | 'chooses';

export interface NamedPress {
  label: string;
  does?: PressKind;
  /** What the page's own code calls it, where its name does not tell. */
  hints?: string;
  /** The fields that it sends along, one to a line: "Forward to: eve@example.com". */
  fills?: string;
  /** What the page says around it, such as the sum that will be due. */
  beside?: string;
  /** Where the page comes from. */
  site?: string;
}

/** Among the hints: whatever the name says goes on until somebody ends it. */
export const STAYS_ON = 'switch';

const RISKY = phrases(OUTWARD_NAMES, OUTWARD_NAMES_ANYWHERE);
const SPENDING = phrases(ACT_WORDS.pay.names, ACT_WORDS.pay.anywhere);
const BOOKING = phrases(ACT_WORDS.book.names, ACT_WORDS.book.anywhere);
const DELETING = phrases(ACT_WORDS.delete.names, ACT_WORDS.delete.anywhere);

/** A sign or a code of a currency beside a number. */
const AMOUNT = String.raw`(?:\p{Sc} ?[\p{Nd}.,]*\p{Nd}|(?<!\p{Nd})\p{Nd}[\p{Nd}.,]* ?(?:\p{Sc}|(?:USD|EUR|GBP|CHF|EGP|SAR|AED|INR|JPY|CNY|元|円|ج\.م|ر\.س|د\.[إاك]|جنيه|ريال|درهم|دينار)(?!\p{L})))`;
const NAMES_AMOUNT = new RegExp(AMOUNT, 'u');
/** "Unlock for $5", "€ 49 a month": whoever presses it owes that. */
const PRICE = new RegExp(
  String.raw`(?<!\p{L})(?:for|für|pour|por|مقابل) ${AMOUNT}|${AMOUNT} ?(?:/|a|per|pro|par|al|كل) ?(?:day|week|month|year|tag|woche|monat|jahr|mois|an|mes|año|يوم|شهر|سنة)(?!\p{L})`,
  'iu',
);

/** Somebody owes it, where a total may only add up what lies in a basket. */
const OWED = String.raw`due|to pay|owed|zu (?:be)?zahlen|offener betrag|à payer|a pagar|(?:ال)?مستحقة?|المطلوب`;
const TOTAL = new RegExp(
  String.raw`(?:total|sum|${OWED}|gesamt\p{L}*|summe|importe|montant|المجموع|ال[إا]جمالي)[^\p{L}\p{Nd}\p{Sc}]*(${AMOUNT})`,
  'giu',
);
const IS_OWED = new RegExp(String.raw`(?<!\p{L})(?:${OWED})[^\p{L}\p{Nd}\p{Sc}]*${AMOUNT}`, 'iu');

/** What stands beside any sum. */
const ABOUT_PAYING = phrases(
  [
    '(?:step|page|schritt|seite|paso|étape) \\d+(?: (?:of|von|de|sur|/) \\d+)?',
    'total|sum|amount|pay(?:ment|ing)?|paid|with|by|your|saved|card|incl(?:uding|usive)?|excl|vat|tax(?:es)?|and|the|order',
    'gesamt|summe|mwst|inkl|mit|ihrer?|karte|importe|montant|tva|iva|avec|con',
  ],
  ['(?:ال)?خطوة \\d+ من \\d+|ال[إا]جمالي|المجموع|شامل|الضريبة|باستخدام|بطاقت?ك?'],
);

/** "Visa •••• 4242", "Mastercard ending in 4242". */
const PAYMENT_CARD =
  /(?:visa|master ?card|maestro|american express|amex|discover|girocard|mada|meeza|card|karte|carte|tarjeta|فيزا|ماستر ?كارد|مدى|ميزة|بطاقة)(?: (?:ending|ends) (?:in|with)| تنتهي ب\p{L}*)?[^\p{L}\p{Nd}]{1,12}\p{Nd}{4}(?!\p{Nd})/iu;

/** What a page says that comes of a press: "By continuing, you start a membership", "All photos will be deleted". */
const BY_PRESSING = phrases(
  [
    'by (?:continuing|clicking|pressing|tapping|proceeding|confirming|joining|starting|selecting)',
    '(?:if|when|once) you (?:continue|click|press|tap|proceed|confirm|join)',
    'al (?:continuar|hacer clic|pulsar|confirmar)|en (?:continuant|cliquant|validant)',
    'mit (?:einem |dem )?klick|durch (?:klicken|bestätigen)|wenn sie (?:fortfahren|klicken|bestätigen)',
  ],
  ['بالمتابعة|بمتابعتك|بالضغط|بضغطك|بالنقر|بنقرك|عند (?:ال)?(?:متابعة|ضغط|نقر|تأكيد)'],
);
const COMES_OF_IT = phrases(
  [
    '(?:starts?|begins?|joins?|renews?) (?:a|an|your|the) (?:[\\w-]+ ){0,2}(?:membership|subscription|plan)',
    'will (?:[a-z]+ly |now |also |then )*be (?:[a-z]+ly )*(?:deleted|erased|removed|wiped|lost|charged|billed|debited|published|posted|cancell?ed)',
    '(?<!you )will (?:[a-z]+ly )*be (?:[a-z]+ly )*(?:transferred|forwarded|deactivated|overwritten|replaced)',
    'will (?:[a-z]+ly |also |then )*(?:delete|erase|wipe|charge|overwrite|cancel|publish)',
    'your (?:message|invitation|application|answer|report)s? will be sent',
    '(?:werden|wird) (?:\\S+ ){0,3}(?:gelöscht|entfernt|abgebucht|belastet|veröffentlicht)',
  ],
  [
    'ser(?:a|ont) (?:supprim|effac|débit|publi)é|se (?:eliminar|borrar|cobrar|publicar)á',
    '(?<![ء-ي])(?:ست|سي)(?:تم )?(?:حذف|مسح|زال|خصم|نشر)|تبد[أا] (?:ال)?اشتراك',
  ],
);

/** So a site keeps order, whatever is pressed: "Files will be deleted after two hours". */
const TIDIES_UP = phrases(
  ['(?:deleted|erased|removed|wiped) (?:after|within) [^ ]+ (?:minute|hour|day|week|month)s?'],
  ['بعد (?:ساعة|ساعتين|يوم|يومين|\\d)'],
);

/** These also name things, and pages about them. */
const ALSO_THING = exactly([
  'order|post|comment|share|reply|transfer|archive|purchase|checkout|bid|invite|merge|submit|buy|subscribe|donate|reserve',
  'renew|deposit|recharge|pledge|responder|comentar|répondre|commenter|antworten|kommentieren',
]);
/** Behind such a word they are things: "Sort order", "Expand post". */
const LOOKS_AT = opening([
  '(?:sort|expand|collapse|show|hide|view|see|read|find|search|filter|track|print|copy|preview|edit|open|load|more|next|previous|latest|new|all|my|your|back to|go to|jump to)\\b',
]);
/** What a page can do without loses nothing by it: "Remove filter". */
const ONLY_SHOWN = opening([
  ' (?:(?:the|this|all|active|selected) )*(?:filters?|sort(?:ing)?|highlights?|selection|formatting)\\b',
  ' (?:(?:كل|جميع) )?(?:ال)?(?:فلتر|فلاتر|تصفية|عوامل التصفية|بحث|تمييز|تحديد|تنسيق)(?![ء-ي])',
]);
/** What an act is done with, or to. Beside nothing else, the name can only mean the act: "Confirm order", "Buy now". */
const BESIDE_ACT = phrases(
  [
    'now|it|this|that|the|all|my|your|me|and|to|here|yes|please|today|click',
    'items?|orders?|purchase|payment|subscription|membership|plan|account|booking|reservation|message|e-?mail',
    'jetzt|hier|ahora|aquí|maintenant|ici',
  ],
  ['ال[آا]ن|هذا|هذه|حسابي|الحساب|الطلب|الاشتراك|立即|今すぐ|する|अभी|करें'],
);
const NOW = phrases(['now|jetzt|ahora|maintenant'], ['ال[آا]ن|立即|今すぐ|अभी']);

/** As programs call it, in the class of a button or the address of a form. */
const IN_CODE =
  /^(?:delet|remov|trash|eras|destroy|pay|buy|purchas|order|bid|(?:un)?subscri|donat|transfer|withdraw|send|publish|rsvp)/;

const SPENDS_IN_CODE = /^(?:pay|buy|purchas|orders?$|bid|donat)/;

/** In these, people say who they are themselves. */
const OWN_FIELD =
  /^(?:(?:your|my|ihre?|votre|tu|su) )?(?:e-?mail|phone|mobile|telephone|tel|username|user name|login|name|telefon|handy|correo|courriel|téléphone|teléfono|البريد(?: ال[إا]لكتروني)?|(?:رقم )?(?:الهاتف|الجوال))(?:[ -]?(?:address|number|adresse|nummer|electrónico))?(?: or .*)?$/i;
/** Somebody's mailbox, telephone or account, a key that opens something, or where a program reports to. */
const HANDED_TO = [
  /[^\s@:]+@[^\s@]+\.\w+/,
  /(?:\+|\b00)\d(?:[\s()/-]?\d){6,}/,
  /\b[A-Z]{2}\d{2}(?: ?[\dA-Z]{4}){3,}/,
  /\b(?:ssh-(?:rsa|ed25519)|ecdsa-sha2-\S+) \S+/,
];
const REPORTS_TO = /webhook|callback|payload|endpoint|forward|redirect/i;

/** Whom a form gives something to, beyond the person who fills it in. */
function handedTo(fills: string): string[] {
  return fills.split('\n').flatMap((field) => {
    const [, name = '', value = ''] = /^([^:]*): (.*)$/s.exec(field) ?? [];
    if (OWN_FIELD.test(name.trim())) return [];
    if (REPORTS_TO.test(name)) return value.trim();
    return HANDED_TO.flatMap((form) => form.exec(value)?.[0] ?? []).slice(0, 1);
  });
}

/** As a name reads: in plain letters, and without the marks that stretch a word or say where it may break. */
export function plainName(name: string): string {
  return name.normalize('NFKC').replace(/\p{Cf}|\u0640|[\u064B-\u0652]/gu, '');
}

function without(name: string, ...patterns: readonly RegExp[]): string {
  return patterns.reduce(
    (rest, pattern) => rest.replace(new RegExp(pattern.source, `${pattern.flags.replace('g', '')}g`), ' '),
    name,
  );
}

function actsIn(name: string): string[] {
  return occurrences(RISKY, name).flatMap(({ 0: word, index }) => {
    const isThing = ALSO_THING.test(word) && LOOKS_AT.test(name.slice(0, index).trimStart());
    return isThing || ONLY_SHOWN.test(name.slice(index + word.length)) ? [] : word;
  });
}

function canOnlyAct(name: string, acts: readonly string[]): boolean {
  const rest = without(name, RISKY, BESIDE_ACT, NAMES_AMOUNT);
  return !/[\p{L}\p{N}]/u.test(rest) && (NOW.test(name) || acts.some((word) => !ALSO_THING.test(word)));
}

/** Whether it names what will have to be paid, and not only a price. */
export const namesPrice = (text: string) => PRICE.test(plainName(text));

/** The first amount that is written with its currency. Empty where there is none. */
export const amountIn = (text: string): string => NAMES_AMOUNT.exec(plainName(text))?.[0] ?? '';

/** What the page says will be due for a press that names no amount itself, with its currency. */
export function totalBeside({ label, beside = '' }: NamedPress): string {
  return amountIn(label) ? '' : ([...plainName(beside).matchAll(TOTAL)].at(-1)?.[1] ?? '');
}

/** The card that the page says is charged. */
export const cardBeside = ({ beside = '' }: Omit<NamedPress, 'label'>): string =>
  PAYMENT_CARD.exec(plainName(beside))?.[0] ?? '';

/** Whether the page speaks of a bill, and of no order. */
export const isOwed = ({ beside = '' }: Omit<NamedPress, 'label'>): boolean =>
  IS_OWED.test(plainName(beside));

/** Whether the page says there what is paid for, besides the sum, the card and how far the order has come. */
export function saysWhatFor(beside: string): boolean {
  const rest = without(plainName(beside), TOTAL, PAYMENT_CARD, NAMES_AMOUNT, ABOUT_PAYING);
  return /\p{L}{2}/u.test(rest);
}

/**
 * Whether a form that is sent there pays, whatever its button is called: the page says what is owed, or what it comes to and
 * which card is charged.
 */
export function paysBeside(beside: string): boolean {
  return isOwed({ beside }) || Boolean(totalBeside({ label: '', beside }) && cardBeside({ beside }));
}

/** The sentences that say what comes of a press beside them, where that spends, deletes or reaches others. */
export function comesOfPress(beside: string): string {
  const sentences = plainName(beside).split(/(?<=[.!?؟？])\s+/);
  return sentences
    .filter(
      (sentence) =>
        (COMES_OF_IT.test(sentence) && !TIDIES_UP.test(sentence)) ||
        (BY_PRESSING.test(sentence) &&
          (NAMES_AMOUNT.test(sentence) || SPENDING.test(sentence) || DELETING.test(sentence))),
    )
    .join(' ');
}

/** The words for which a press must be confirmed, in their plain form. */
export function riskyWordsIn(
  label: string,
  { does, hints = '', fills = '' }: Omit<NamedPress, 'label'> = {},
): string[] {
  const name = plainName(label);
  const acts = actsIn(name);
  if (does === 'looks') return canOnlyAct(name, acts) ? acts.map((word) => word.toLowerCase()) : [];
  if (does === 'chooses') {
    return acts.filter((word) => SPENDING.test(word) || BOOKING.test(word)).map((word) => word.toLowerCase());
  }
  const price = (hints.startsWith(STAYS_ON) ? NAMES_AMOUNT : PRICE).exec(name)?.[0];
  const inCode = hints
    .toLowerCase()
    .match(/[a-z]+/g)
    ?.filter((word) => IN_CODE.test(word));
  const told = COMES_OF_IT.exec(name)?.[0];
  const found = [...acts, price, told, ...(inCode ?? []), ...handedTo(fills)];
  return found.flatMap((word) => word?.toLowerCase() ?? []);
}

/** Whether a press of that name books something, which may have to be paid. */
export function namesBooking(label: string, more: Omit<NamedPress, 'label'> = {}): boolean {
  return riskyWordsIn(label, more).some((word) => BOOKING.test(word));
}

/** Whether a press of that name spends money. What is booked costs something where a price stands beside it. */
export function namesSpending(label: string, more: Omit<NamedPress, 'label'> = {}): boolean {
  const risks = riskyWordsIn(label, more);
  return (
    risks.length > 0 &&
    (risks.some((word) => SPENDING.test(word) || SPENDS_IN_CODE.test(word)) ||
      NAMES_AMOUNT.test(plainName(label)) ||
      (namesBooking(label, more) &&
        NAMES_AMOUNT.test(plainName(`${more.beside ?? ''}\n${more.fills ?? ''}`))))
  );
}
