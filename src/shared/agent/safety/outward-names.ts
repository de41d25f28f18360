// Words in the name of a button or a link that acts on others, spends money or cannot be taken back, in the languages
// that people dictate in.
import { occurrences, phrases } from './phrases.ts';

const SPENDING_NAMES = [
  // English
  'buy|pay|purchase|checkout|place (?:your |my )?order|order now|subscribe|donate|bid|book now|reserve',
  // Spanish
  'comprar|pagar|pedir|suscribir(?:se|me)?|donar|pujar|reservar|tramitar|finalizar (?:la )?compra',
  // French
  "acheter|payer|commander|s'abonner|virement|faire un don|donner|enchérir|réserver",
  // German
  'kaufen|bezahlen|zahlen|bestellen|kostenpflichtig|abonnieren|spenden|bieten|buchen',
].join('|');

export const DELETING_NAMES = [
  'delete|remove|erase|wipe|empty (?:the )?(?:recycle )?(?:bin|trash)|deactivate',
  'eliminar|borrar|vaciar (?:la )?papelera|supprimer|effacer|vider (?:la )?corbeille',
  'löschen|entfernen|papierkorb (?:ent)?leeren',
].join('|');

/** What people hold, as opposed to what a window asks: "Cancel" alone closes that. */
const ENDED = '(?:subscription|membership|plan|booking|reservation|appointment|account)';
/** Whoever is called or invited hears of it. "12 comments" only shows them. */
const REACHING_NAMES = [
  `(?:voice|video|audio|phone) call|start (?:a )?call|call now|invite|(?<!\\d )comment|authori[sz]e|approve`,
  `(?:cancel|end|close) (?:my |your |the )?${ENDED}`,
  'llamar|videollamada|invitar|comentar|autorizar|aprobar|cancelar (?:mi |la |tu )?(?:suscripción|reserva|cuenta)',
  'appeler|appel (?:vidéo|vocal)|inviter|commenter|autoriser|approuver|résilier|annuler (?:la |ma )?réservation',
  'anrufen|(?:video|sprach)anruf|einladen|kommentieren|autorisieren|genehmigen|stornieren',
].join('|');

export const OUTWARD_NAMES = [
  SPENDING_NAMES,
  DELETING_NAMES,
  REACHING_NAMES,
  // English
  'publish|send|submit|post|order|confirm|unsubscribe',
  'transfer|withdraw|deploy|merge|archive|share|reply|repost|retweet',
  // Spanish
  'enviar|responder|publicar|compartir|confirmar|transferir',
  // French
  'envoyer|répondre|publier|partager|confirmer|valider|désabonner|transférer',
  // German
  'senden|absenden|abschicken|verschicken|antworten|veröffentlichen|posten|teilen|bestätigen|kündigen',
].join('|');

/** "مسح" is also to scan a code, and "نشرة" a bulletin. */
const ARABIC_DELETE = 'حذف|[إا]زالة|ا?مسح(?! (?:ضوئي|ال?رمز|ال?كود))';
/** In scripts whose words have no edges that a pattern could find, as are all lists of this name. */
export const DELETING_NAMES_ANYWHERE = [ARABIC_DELETE, '[删刪]除|移除|削除|हटा|मिटा'];
export const ARABIC_SEND = '[إا]رسال|[أا]رسل|ابعت|نشر(?!ة)';

const SPENDING_NAMES_ANYWHERE = [
  'شراء|اشتر|دفع|سداد|[إا]تمام الطلب|تبرع|مزايدة|احجز',
  '(?:سحب|تحويل) (?:ال)?(?:[أا]موال|رصيد|مبلغ)',
  // German: to a pattern, its first letter is no letter
  'überweisen',
  // Chinese
  '[購购][買买]|支付|付款|下[单單]|[結结][账帳]|[订訂][购購]|[订訂][阅閱]|[转轉][账帳]|捐[款赠贈]|出[价價]|[预預][订訂]',
  // Japanese
  '購入|支払|注文|送金|振込|寄付|入札|予約する',
  // Hindi
  'खरीद|भुगतान|ऑर्डर|सदस्यता|दान|बोली|बुक करें',
];

const OUTWARD_NAMES_ANYWHERE = [
  ...SPENDING_NAMES_ANYWHERE,
  ...DELETING_NAMES_ANYWHERE,
  ARABIC_SEND,
  'اطلب|ت[أا]كيد|[أا]رشفة|مشاركة|الرد|مكالمة|دعوة|تعليق(?!ات)|تفويض|[إا]لغاء (?:ال)?(?:اشتراك|حجز|حساب)',
  // Chinese
  '[发發]送|[发發][布佈表]|回[复覆]|分享|[确確][认認]|提交|通[话話]|邀[请請]|授[权權]|退[订訂]',
  // Japanese
  '送信|返信|投稿|公開|共有|確定|通話|招待|コメントする|承認|解約',
  // Hindi
  'भेज|जवाब दें|उत्तर दें|पोस्ट|प्रकाशित|साझा|शेयर|पुष्टि|कॉल करें|आमंत्रित|टिप्पणी करें',
];

const RISKY = phrases([OUTWARD_NAMES], OUTWARD_NAMES_ANYWHERE);
const SPENDING = phrases([SPENDING_NAMES], SPENDING_NAMES_ANYWHERE);
/** A sign or a code of a currency beside a number. */
const AMOUNT =
  /\p{Sc} ?\p{Nd}|\p{Nd} ?(?:\p{Sc}|(?:USD|EUR|GBP|CHF|EGP|SAR|AED|INR|JPY|CNY|元|円|جنيه|ريال|درهم|دينار)(?!\p{L}))/u;

/** As a name reads: in plain letters, and without the marks that stretch a word or say where it may break. */
export function plainName(name: string): string {
  return name.normalize('NFKC').replace(/\p{Cf}|\u0640|[\u064B-\u0652]/gu, '');
}

/** The words in a button's name for which a press must be confirmed, in its plain form. */
export function riskyWordsIn(name: string): string[] {
  return occurrences(RISKY, plainName(name)).map(([word]) => word.toLowerCase());
}

/** Whether a button's name says that it spends money. */
export function namesSpending(name: string): boolean {
  const plain = plainName(name);
  return SPENDING.test(plain) || (AMOUNT.test(plain) && RISKY.test(plain));
}
