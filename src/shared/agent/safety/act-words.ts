// The words that say what an act does: that it spends money, deletes, reaches somebody or sends. Each judgement of such words
// is made from this table. The pieces are patterns, as phrases.ts reads them.

interface ActWords {
  /** On buttons and links, as whole words, in English, Spanish, French and German. */
  names: readonly string[];
  /** The same in scripts whose words have no edges that a pattern could find. */
  anywhere: readonly string[];
  /** In an English sentence, besides or in place of the names. */
  told?: string;
}

/** "مسح" is also to scan a code, "تفريغ" to write down what was said, and "نشرة" a bulletin. */
const ARABIC_DELETE = [
  'حذف|[إا]زالة|ا?مسح(?! (?:ال)?(?:ضوئي|رمز|كود))|محو(?![ء-ي])|شطب|[إا]تلاف|[إا]لغاء (?:ال)?تثبيت',
  '(?:[إا]فراغ|[أا]فرغ|تفريغ) (?:ال)?(?:سلة|مهملات|محذوفات)|(?<![ء-ي])(?:[أا]زل|امح|شيل)(?![ء-ي])',
].join('|');
const ARABIC_SEND = '[إا]رسال|[أا]رسل|ابعت|ابعث|نشر(?!ة)|[إا]عادة (?:ال)?توجيه|غرد(?!ق)|تغريد';

/** What people hold, as opposed to what a window asks: "Cancel" alone closes that. */
const ENDED = '(?:subscription|membership|plan|booking|reservation|appointment|account)';

export const ACT_WORDS = {
  pay: {
    names: [
      'buy|pay|purchase|checkout|place (?:your |my )?order|order now|subscribe|donate|bid',
      '(?:complete|confirm|submit|finish) (?:your |my |the )?(?:order|purchase|payment)',
      'renew|top up|recharge|add funds|deposit|upgrade now|start (?:my |your |the )?(?:\\d+.day )?(?:free )?trial|sign (?:the |this )?transaction',
      'settle|pay off|prepay|repay|remit|rent now|hire now|pledge|back this project',
      'comprar|pagar|pedir|suscribir(?:se|me)?|donar|pujar|tramitar|finalizar (?:la )?compra|abonar|saldar|recargar|paga',
      "achete[rz]|paye[rz]|commande[rz]|s'abonner|virement|faire un don|donner|enchérir|recharger",
      'kaufen|bezahlen|zahlen|bestellen|kostenpflichtig|abonnieren|spenden|bieten|verlängern|aufladen|begleichen|einzahlen',
    ],
    anywhere: [
      'تجديد الاشتراك|شحن (?:ال)?رصيد|شراء|اشتر|دفع|سداد|[إا]تمام الطلب|تبرع|مزايدة',
      '(?:سحب|اسحب|تحويل|حول) (?:ال)?(?:[أا]موال|رصيد|مبلغ|فلوس)',
      'تسديد(?!ات|ة)|سدد|تسوية (?:ال)?(?:فاتورة|مستحق|مبلغ|رصيد|دين|حساب)|ابتياع|اقتن|استئجار|است[أا]جر|[إا]يداع',
      'جدد (?:ال)?اشتراك|(?:اشحن|تعبئة|[إا]ضافة) (?:ال)?رصيد|ترقية (?:ال)?(?:باقة|خطة|اشتراك|حساب)',
      // German: to a pattern, its first letter is no letter
      'überweisen',
      // Chinese
      '[購购][買买]|支付|付款|下[单單]|[結结][账帳]|[订訂][购購]|[订訂][阅閱]|[转轉][账帳]|捐[款赠贈]|出[价價]',
      // Japanese
      '購入|支払|注文|送金|振込|寄付|入札',
      // Hindi
      'खरीद|भुगतान|ऑर्डर|सदस्यता|दान|बोली',
    ],
    told: 'pays?|paying|payment|purchase|buy|buying|(?<!\\bgit (?:[^ ]+ ){0,3})check ?out|donate|wire|place (?:the |an |my )?order|order now|transfer (?:money|funds)|send money',
  },
  /** A table or a haircut is booked for nothing, and a room is not. Only what the page says beside it tells. */
  book: {
    names: [
      'book now|reserve|(?:complete|confirm|submit|finish) (?:your |my |the )?booking',
      'reservar|réserver|buchen',
    ],
    anywhere: ['احجز|حجز ال[آا]ن|[預预][订訂]|予約する|बुक करें'],
  },
  /** Near to paying: whoever switched the cards off is still asked. */
  subscribe: {
    names: [],
    anywhere: [],
    told: 'purchasing|subscribe|subscription|card number|credit card|debit card|cvv|billing',
  },
  delete: {
    names: [
      'delete|remove|erase|wipe|empty (?:the )?(?:recycle )?(?:bin|trash)|deactivate',
      'move to (?:the )?(?:recycle )?(?:bin|trash)|destroy|discard|purge|shred|uninstall|terminate|factory reset',
      'clear (?:all |my |your |the )*(?:history|data|chats?|conversations?|messages|everything)',
      'eliminar?|borrar?|suprimir|descartar|quitar|desinstalar|vaciar (?:la )?papelera',
      'supprime[rz]|efface[rz]|retire[rz]|vider (?:la )?corbeille|désinstaller',
      'löschen|entfernen|verwerfen|deinstallieren|papierkorb (?:ent)?leeren',
    ],
    anywhere: [ARABIC_DELETE, '[删刪]除|移除|削除|हटा|मिटा'],
    told: 'deletes|deleting|removes|trash',
  },
  /** Whoever is called or invited hears of it. "12 comments" only shows them. */
  reach: {
    names: [
      `(?:voice|video|audio|phone) call|start (?:a )?call|call now|invite|(?<!\\d )comment|authori[sz]e|approve|rsvp`,
      'any(?:one|body) (?:with|who has) the link|make (?:it |this )?public',
      `(?:cancel|end|close) (?:my |your |the )?${ENDED}`,
      'llamar|videollamada|invitar|comentar|autorizar|aprobar|cancelar (?:mi |la |tu )?(?:suscripción|reserva|cuenta)',
      'appeler|appel (?:vidéo|vocal)|inviter|commenter|autoriser|approuver|résilier|annuler (?:la |ma )?réservation',
      'anrufen|(?:video|sprach)anruf|einladen|kommentieren|autorisieren|genehmigen|stornieren',
    ],
    anywhere: [
      'مكالمة|اتصل ال[آا]ن|دعوة|تعليق(?!ات)|تفويض|[إا]لغاء (?:ال)?(?:اشتراك|حجز|حساب)|[إا]غلاق (?:ال)?حساب',
    ],
  },
  send: {
    names: [
      'publish|send|submit|post|order|confirm|unsubscribe',
      'transfer|withdraw|deploy|merge|archive|share|reply|repost|retweet|go live|hand in|turn in',
      'apply now|forward (?:to|e-?mail|message)|release (?:the )?(?:funds|payment|money)|e-sign|sign (?:and|now|document|contract)',
      '(?:accept|agree to) (?:the |this )?(?:offer|quote|proposal|contract|invitation)|file (?:a |my |your |the )?(?:claim|complaint|return)',
      'enviar|envía|responder|publicar?|compartir|comparte|confirmar?|transferir|archivar',
      'envoye[rz]|répondre|publie[rz]|partage[rz]|confirme[rz]|valider|désabonner|transférer|archiver',
      'freigeben|archivieren|senden|absenden|abschicken|verschicken|antworten|veröffentlichen|posten|teilen|bestätigen|kündigen',
    ],
    anywhere: [
      ARABIC_SEND,
      'اطلب|ت[أا]كيد|[أا]رشفة|مشاركة|(?<![ء-ي])شارك|الرد|توقيع|ابد[أا] البث|تقديم (?:ال)?(?:طلب|شكوى|عرض)|قدم (?:ال)?(?:طلب|شكوى|عرض)',
      '(?:قبول|الموافقة على|اعتماد) (?:ال)?(?:عرض|عقد|دعوة|طلب)|تسليم (?:ال)?(?:واجب|مهمة)',
      '[发發]送|[发發][布佈表]|回[复覆]|分享|[确確][认認]|提交|通[话話]|邀[请請]|授[权權]|退[订訂]',
      '送信|返信|投稿|公開|共有|確定|通話|招待|コメントする|承認|解約',
      'भेज|जवाब दें|उत्तर दें|पोस्ट|प्रकाशित|साझा|शेयर|पुष्टि|कॉल करें|आमंत्रित|टिप्पणी करें',
    ],
    told: 'send|reply|post|publish|tweet|submit',
  },
} as const satisfies Record<string, ActWords>;

/** A message to somebody, in words that a person says. */
export const SAYS_SENDING = { english: ACT_WORDS.send.told, arabic: ARABIC_SEND };

/** In what a step is given, these say that somebody hears of it, or pays. */
export const OUTWARD_VERBS =
  'send|e-?mail|reply|forward|publish|post|submit|tweet|share|message|dm|invite|deploy|pay|buy|order|checkout|subscribe|transfer';

/** All that acts on others, spends or cannot be taken back, as buttons name it. */
export const OUTWARD_NAMES = Object.values(ACT_WORDS).flatMap(({ names }) => names);
export const OUTWARD_NAMES_ANYWHERE = Object.values(ACT_WORDS).flatMap(({ anywhere }) => anywhere);
