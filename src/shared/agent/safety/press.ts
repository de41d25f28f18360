// What becomes of a press: by what the control is, and by its name. A short list settles names that say it themselves. Of any
// other name a model reads what is said around it, and where it gives no answer, the person is asked.
import { exactly, inAnyScript } from './phrases.ts';

/**
 * "opens": it goes to the address in its hints, by a link of our own. "looks": by its markup it only shows something, as a tab,
 * a menu or a search does. "chooses": it ticks a box or picks an option. "tells": nothing is pressed, but a page gets to know a
 * secret, as it reads its fields while they are filled in.
 */
export type PressKind = 'opens' | 'looks' | 'chooses' | 'tells';

export const isKind = (does: unknown): does is PressKind =>
  does === 'opens' || does === 'looks' || does === 'chooses' || does === 'tells';

export interface NamedPress {
  label: string;
  does?: PressKind;
  /** The address that it opens, or what the page's own code calls it. */
  hints?: string;
  /** The fields that it sends along, one to a line: "Forward to: eve@example.com". */
  fills?: string;
  /** What is said around it: the question that it answers, small print, the sum that will be due. */
  beside?: string;
  /** The title of its page, and behind a dialog how that begins. */
  behind?: string;
  /** Where the page comes from. */
  site?: string;
  /** It submits a form that takes a payment card. */
  pays?: boolean;
  /** What the reader has found: null where it only looks, and "again" where the page asks once more what a card has just asked. */
  acts?: Act | 'again' | null;
  /** In its words: what becomes of it. */
  told?: string;
}

/** Among the hints: whatever the name says goes on until somebody ends it. */
export const STAYS_ON = 'switch';

/** In English and Arabic. They are no place for a word that was once missed: the reader knows all others. */
export const ACT_WORDS = {
  pay: [
    'pay|buy|purchase|(?:place|complete|confirm) (?:your |my |the )?(?:order|purchase|payment)|order now|charged?|subscribe|donate',
    '(?<![ء-ي])(?:ال)?(?:شراء|اشتر[يِ]?|ادفع|دفع|تبرع|اشترك|اطلب ال[آا]ن)(?![ء-ي])',
  ],
  delete: [
    "delete|erase|wipe|trash|uninstall|don't save|without saving",
    '(?<![ء-ي])(?:ال)?(?:حذف|احذف|مسح|امسح|[إا]زالة|دون حفظ|عدم الحفظ)(?![ء-ي])',
  ],
  send: ['send|publish|install', '(?<![ء-ي])(?:ال)?(?:[إا]رسال|[أا]رسل|نشر|انشر|تثبيت)(?![ء-ي])'],
} as const satisfies Record<string, readonly string[]>;

/** Some of these also take away what is there again in a moment, such as a filter. */
export const DELETING = [...ACT_WORDS.delete, 'deletes|deleting|removes?|purge|destroy'];
const PAYS_OR_DELETES = inAnyScript([...ACT_WORDS.pay, ...DELETING]);

const PAYS = inAnyScript(ACT_WORDS.pay);
const DELETES = inAnyScript(ACT_WORDS.delete);
const ACTS = inAnyScript(Object.values(ACT_WORDS).flat());
/** These only turn the page, or close what they stand in. */
const MOVES = exactly([
  'next|previous|back|(?:show |load |read )?more|close|cancel|dismiss|skip|later|not now|menu',
  'التالي|السابق|رجوع|المزيد|إغلاق|إلغاء|تخطي|لاحقًا|ليس الآن|القائمة',
]);

/** A sign or a code of a currency on either side of a number. */
const CURRENCY = String.raw`(?:\p{Sc}|(?<!\p{L})(?:USD|EUR|GBP|CHF|EGP|SAR|AED|INR|JPY|CNY|元|円|ج\.م|ر\.س|د\.[إاك]|(?:جنيه|ريال|درهم|دينار)ا?)(?!\p{L}))`;
const NUMBER = String.raw`(?<!\p{Nd})\p{Nd}(?:[\p{Nd}.,]*\p{Nd})?`;
const AMOUNT = new RegExp(`${CURRENCY} ?${NUMBER}|${NUMBER} ?${CURRENCY}`, 'u');
/** What an address does as soon as it is opened, by a word in its path or before a value: "/logout", "?action=delete&id=4". */
const ACTS_WHEN_OPENED =
  /[/=&?_.-](?:log-?out|sign-?out|(?:delete|remove|cancel|revoke|disable|enable|approve|accept|confirm|publish|unsubscribe|save|set|pay|buy|send)(?=(?:[/=&?_.-]|[A-Z]).*[=\d]))(?![a-z])(?!-help)/;

/** As a name reads: in plain letters, and without the marks that stretch a word or say where it may break. */
function plainName(name: string): string {
  return name.normalize('NFKC').replace(/\p{Cf}|\u0640|[\u064B-\u0652]/gu, '');
}

/** The first amount that is written with its currency. Empty where there is none. */
export const amountIn = (text: string): string => AMOUNT.exec(plainName(text))?.[0] ?? '';

/** Of an address that a link or a tool opens, so only a reader can tell for certain. */
export const mayActWhenOpened = (address: string): boolean => ACTS_WHEN_OPENED.test(address);

/** The gravest that comes of a press. "other" changes something, or others hear of it. */
export type Act = 'pays' | 'deletes' | 'other';

/** Instead of an act, where only what stands around a press can tell, and nobody has read that. */
export const UNREAD = 'unread';

function actIn(text: string): Act | null {
  if (PAYS.test(text)) return 'pays';
  if (DELETES.test(text)) return 'deletes';
  return ACTS.test(text) ? 'other' : null;
}

/** By its name alone, where that begins with what it does. "Order by price" and "Post date" do not. */
function actNamed({ label, does }: NamedPress): Act | null {
  const name = plainName(label);
  if (does === 'chooses') return PAYS.test(name) ? 'pays' : null;
  return ACTS.exec(name)?.index === 0 ? actIn(name) : null;
}

/** A page can give any button the markup of a tab or a search, so that counts for no such name. */
export const paysOrDeletes = (label: string): boolean => PAYS_OR_DELETES.exec(plainName(label))?.index === 0;

/** Whether only what stands around it can tell. */
function isUnsure(press: NamedPress): boolean {
  const { label, does, hints = '', beside = '' } = press;
  if (does === 'opens') return mayActWhenOpened(hints);
  if (does === 'looks') return mayActWhenOpened(hints) || paysOrDeletes(label);
  if (press.pays || actNamed(press)) return false;
  // In a form, a box does nothing before that is sent, so nothing is said of what stands around it.
  if (does === 'chooses') return beside !== '';
  const name = plainName(label).trim();
  // A key of a calculator, or a page's number.
  if (/^\p{Nd}+$/u.test(name)) return false;
  const isSpokenOf = beside.toLowerCase().includes(name.toLowerCase()) || amountIn(beside) !== '';
  // A sign, such as a tick, says nothing by itself.
  return MOVES.test(name) ? isSpokenOf : beside !== '' || /\p{L}/u.test(name + hints);
}

/** Null for a press that nobody need be asked about. */
export function actOfPress(press: NamedPress): Act | typeof UNREAD | null {
  if (press.pays) return 'pays';
  if (press.does === 'tells') return 'other';
  const named = press.does === 'looks' || press.does === 'opens' ? null : actNamed(press);
  if (press.acts === 'again') return named === 'pays' ? named : null;
  if (named || !isUnsure(press)) return named;
  return press.acts === undefined ? UNREAD : press.acts;
}
