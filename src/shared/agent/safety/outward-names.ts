// Whether a press spends money, deletes, reaches others or lets them in: one judgement for the buttons of pages and of
// programs. What the control is comes first, then its name, and then what is said around it.
import { ACT_WORDS, OUTWARD_NAMES, UNSAVED } from './act-words.ts';
import { turnsDown } from './consent-page.ts';
import { inAnyScript, occurrences, opening, phrases } from './phrases.ts';

/**
 * "looks": it only shows something, as a link that is followed, a tab, a menu or a search does. "chooses": it ticks a box or
 * picks an option. Anything else sends a form, or runs a script.
 */
export type PressKind = 'looks' | 'chooses';

export interface NamedPress {
  /** Its name, after what is said around it of what comes of it (`withMeaning`). */
  label: string;
  does?: PressKind;
  /** The address that it opens, or what the page's own code calls it where its name does not tell. */
  hints?: string;
  /** The fields that it sends along, one to a line: "Forward to: eve@example.com". */
  fills?: string;
  /** What is said of money around it, such as the sum that will be due. */
  beside?: string;
  /** Where the page comes from. */
  site?: string;
}

/** Among the hints: whatever the name says goes on until somebody ends it. */
export const STAYS_ON = 'switch';

const RISKY = inAnyScript(OUTWARD_NAMES);
const SPENDING = inAnyScript(ACT_WORDS.pay);
const BOOKING = inAnyScript(ACT_WORDS.book);
const DELETING = inAnyScript(ACT_WORDS.delete);
const ADMITTING = inAnyScript(ACT_WORDS.admit);
const LOSING = inAnyScript(UNSAVED);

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
/** "Visa •••• 4242", "Mastercard ending in 4242". */
const PAYMENT_CARD =
  /(?:visa|master ?card|maestro|american express|amex|discover|girocard|mada|meeza|card|karte|carte|tarjeta|فيزا|ماستر ?كارد|مدى|ميزة|بطاقة)(?: (?:ending|ends) (?:in|with)| [\p{L} ]*تنتهي\p{L}* ب\p{L}*)?[^\p{L}\p{Nd}]{1,12}\p{Nd}{4}(?!\p{Nd})/iu;

/** What is said to come of a press, or to be beyond recall after it: "All photos will be deleted". */
const COMES_OF_IT = phrases(
  [
    'will (?!not |never )(?:[a-z]+ ){0,3}(?:charged?|billed|debited|erased?|wiped?|lost|gone|published?|cancell?ed|overwrit\\w+|replace your|deactivated)',
    'will (?!not |never )(?:[a-z]+ ){0,3}(?:deleted?|removed?)(?! (?:after|within) )|mail will be forwarded',
    "(?:cannot|can't|no longer) be (?:undone|changed|restored|recovered|reversed)|(?:is|legally) binding|binding contract|under your name|wants to:? control",
    '(?:starts?|begins?|joins?|renews?) (?:a|an|your|the) (?:[\\w-]+ ){0,2}(?:membership|subscription|plan)|until cancell?ed',
    'your (?:message|invitation|application|answer|report)s? will be sent',
    '(?:werden|wird) (?:\\S+ ){0,3}(?:gelöscht|entfernt|abgebucht|belastet|veröffentlicht)',
  ],
  [
    'ser(?:a|ont) (?:supprim|effac|débit|publi)é|se (?:eliminar|borrar|cobrar|publicar)á',
    '(?<![ء-ي])(?:ست|سي)(?:تم )?(?:حذف|مسح|زال|خصم|نشر)(?!.* بعد )|تبد[أا] (?:ال)?اشتراك|لا يمكن (?:التراجع|استرجاع|استعادة)',
  ],
);
/** "By clicking Next, you agree to pay €59." */
const BY_PRESSING = phrases(
  [
    'by [a-z]+ing|(?:if|when|once) you (?:continue|click|press|tap|confirm|join)|mit (?:einem |dem )?klick',
    'al (?:continuar|confirmar)|en (?:continuant|cliquant|validant)|durch (?:klicken|bestätigen)',
  ],
  ['بالمتابعة|بمتابعتك|بالضغط|بضغطك|بالنقر|بنقرك|عند (?:ال)?(?:متابعة|ضغط|نقر|تأكيد)'],
);

/** These also name things, as any act does in Arabic. */
const ALSO_THING =
  /^(?:order|post|comment|share|reply|transfer|archive|purchase|checkout|bid|merge|deposit|trade|rent|call|charge|.*[ء-ي].*)$/i;
/** A name that begins so is about a thing: "Show order", "تاريخ النشر". */
const LOOKS_AT = opening([
  '(?:show|hide|view|see|read|find|search|filter|sort|track|print|copy|preview|edit|open|expand|collapse|more|next|new|all|my|your|back to|go to|load) ',
  '(?:عرض|ترتيب|فرز|بحث|تاريخ|وقت|خيارات|[إا]عدادات|سجل|تفاصيل|حالة|سعر|نوع|رقم|طرق|طريقة|قائمة) ',
]);
/** So is one that goes on so: "Post date", "Order by price". */
const OF_THING = opening([
  ':| (?:by|date|time|options|settings|history|details|status|price|type|number|method|list)\\b',
]);
/** What a page can do without loses nothing by it: "Remove filter". */
const ONLY_SHOWN = opening([
  ' (?:(?:the|this|all|active|selected) )*(?:filters?|sort(?:ing)?|highlights?|selection|formatting)\\b',
  ' (?:(?:كل|جميع) )?(?:ال)?(?:فلتر|فلاتر|تصفية|عوامل التصفية|بحث|تمييز|تحديد|تنسيق)(?![ء-ي])',
]);

/** As programs call it, in the class of a button or the address of a form. */
const IN_CODE =
  /^(?:delet|remov|trash|eras|destroy|pay|buy|purchas|order|bid|(?:un)?subscri|donat|transfer|withdraw|send|publish|rsvp)/;
const SPENDS_IN_CODE = /^(?:pay|buy|purchas|orders?$|bid|donat)/;
/** An address that does something when it is opened: "/logout", "?action=delete", "/posts/5/delete". */
const ACTS_IN_ADDRESS = '(?:delete|remove|destroy|cancel|revoke|disable|approve|publish)';
const ACTS_WHEN_OPENED = new RegExp(
  [
    String.raw`/(?:log|sign)[-_]?(?:out|off)(?![\w-])|/unsubscribe(?=[/?].*\d)|[?&](?:delete|remove)=`,
    String.raw`[?&](?:action|do|op|cmd|task|_?method)=(?:${ACTS_IN_ADDRESS}|log-?out|buy|pay|send|confirm)`,
    String.raw`(?<=/[\w-]*\d[\w-]*)/${ACTS_IN_ADDRESS}(?![\w-])|/${ACTS_IN_ADDRESS}(?:\.\w+)?(?=[/?].*\d)`,
  ].join('|'),
  'i',
);
/** Whoever switches one of these off is no longer safe. */
const PROTECTION = /verification|protection|firewall|حماية|التحقق|جدار/i;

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

function actsIn(name: string): string[] {
  return occurrences(RISKY, name).flatMap(({ 0: word, index }) => {
    const [before, after] = [name.slice(0, index), name.slice(index + word.length)];
    const isThing = ALSO_THING.test(word) && (LOOKS_AT.test(before) || OF_THING.test(after));
    return isThing || ONLY_SHOWN.test(after) ? [] : word;
  });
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

/** Whether what is sent there pays: the page says what is owed, or what it comes to and which card is charged. */
export function paysBeside(beside: string): boolean {
  const isOrder = totalBeside({ label: '', beside }) && cardBeside({ beside });
  return IS_OWED.test(plainName(beside)) || Boolean(isOrder);
}

const sentencesOf = (text: string) => plainName(text).split(/(?<=[.!?؟？])\s+|\n+/);

/** The sentences that say what comes of a press beside them, where that spends, deletes or reaches others. */
export function comesOfPress(beside: string): string {
  const spendsOrDeletes = (sentence: string) =>
    [NAMES_AMOUNT, SPENDING, DELETING].some((words) => words.test(sentence));
  return sentencesOf(beside)
    .filter(
      (sentence) => COMES_OF_IT.test(sentence) || (BY_PRESSING.test(sentence) && spendsOrDeletes(sentence)),
    )
    .join(' ');
}

/**
 * The name of a press, after what is said around it of what comes of it. In a dialog that is also the question which it
 * answers. Turning that down does nothing, unless unsaved work is lost by it.
 */
export function withMeaning(name: string, beside: string, { inDialog = false } = {}): string {
  const question = sentencesOf(inDialog ? beside : '').findLast((sentence) => /[?؟？]$/.test(sentence)) ?? '';
  const answer = `${question} ${name}`.trim();
  const [verb = ''] = name.split(' ');
  // "Cancel this trip?" is agreed to with "Cancel trip".
  if (turnsDown(name) && !question.startsWith(verb)) return LOSING.test(answer) ? answer : name;
  const told = comesOfPress(beside);
  return told.includes(question) ? `${told} ${name}`.trim() : `${told} ${answer}`.trim();
}

/** The lines that speak of money, each with the one before it, which mostly says what for. */
export function aboutMoney(beside: string): string {
  const speaks = (line = '') => NAMES_AMOUNT.test(line) || PAYMENT_CARD.test(line);
  const lines = beside.split('\n');
  return lines.filter((line, at) => speaks(line) || speaks(lines[at + 1])).join('\n');
}

/** What an address does as soon as it is opened, as far as it says so. */
export const actWhenOpened = (address: string): string => ACTS_WHEN_OPENED.exec(address)?.[0] ?? '';

/** The words for which a press must be confirmed, in their plain form. */
export function riskyWordsIn(
  label: string,
  { does, hints = '', fills = '' }: Omit<NamedPress, 'label'> = {},
): string[] {
  if (does === 'looks') return [actWhenOpened(hints)].filter(Boolean);
  const name = plainName(label);
  const acts = actsIn(name);
  const isSwitch = hints.startsWith(STAYS_ON);
  const found =
    does === 'chooses'
      ? acts.filter((word) => [SPENDING, BOOKING, ADMITTING].some((words) => words.test(word)))
      : [
          ...acts,
          (isSwitch ? NAMES_AMOUNT : PRICE).exec(name)?.[0],
          isSwitch && PROTECTION.exec(name)?.[0],
          COMES_OF_IT.exec(name)?.[0],
          ...(hints.toLowerCase().match(/[a-z]+/g) ?? []).filter((word) => IN_CODE.test(word)),
          ...handedTo(fills),
        ];
  return found.flatMap((word) => (word ? word.toLowerCase() : []));
}

/** Whether such words say that somebody else, or a program, can do more from then on. */
export const letsIn = (words: readonly string[]): boolean => words.some((word) => ADMITTING.test(word));

/** Whether a press of that name books something, which may have to be paid. */
export function namesBooking(label: string, more: Omit<NamedPress, 'label'> = {}): boolean {
  return riskyWordsIn(label, more).some((word) => BOOKING.test(word));
}

/** Whether a press of that name spends money. What is booked costs something where a price stands beside it. */
export function namesSpending(label: string, more: Omit<NamedPress, 'label'> = {}): boolean {
  const risks = riskyWordsIn(label, more);
  const around = `${more.beside ?? ''}\n${more.fills ?? ''}`;
  return (
    risks.some((word) => SPENDING.test(word) || SPENDS_IN_CODE.test(word)) ||
    (risks.length > 0 && amountIn(label) !== '') ||
    (namesBooking(label, more) && amountIn(around) !== '')
  );
}
