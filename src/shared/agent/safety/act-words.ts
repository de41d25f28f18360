// The words that say what an act does. Each judgement of such words is made from this table. The pieces are patterns, as
// phrases.ts reads them.

const ARABIC_SEND = '[إا]رسال|[أا]رسل|ابعت|ابعث|نشر(?!ة)|[إا]عادة (?:ال)?توجيه|غرد(?!ق)|تغريد';

/** What people hold, as opposed to what a window asks: "Cancel" alone closes that. */
const ENDED = '(?:subscription|membership|plan|booking|reservation|appointment|account)';

/** "Do you want to save your changes? No": what was written is gone. */
export const UNSAVED = [
  "don't save|without saving|save\\b[^?]*\\? no",
  'حفظ[^؟]*؟ لا(?![ء-ي])|(?:عدم ال|عدم |لا ت|دون )حفظ',
];

/** As buttons name them: in English, then in Spanish, French and German, and then in Arabic, Chinese, Japanese and Hindi. */
export const ACT_WORDS = {
  pay: [
    'buy|sell|rent|pay|purchase|checkout|place (?:your |my )?order|order now|subscribe|donate|bid|hire now|pledge|refund|charge|cash out',
    '(?:complete|confirm|submit|finish) (?:your |my |the )?(?:order|purchase|payment)|sign (?:the |this )?transaction',
    'renew|top up|recharge|add funds|deposit|settle|prepay|repay|upgrade now|start (?:my |your |the )?(?:\\d+.day )?(?:free )?trial',
    'comprar|pagar?|pedir|suscribir(?:se|me)?|donar|pujar|finalizar (?:la )?compra|abonar|saldar|recargar',
    "achete[rz]|paye[rz]|commande[rz]|s'abonner|virement|faire un don|donner|enchérir|recharger",
    'kaufen|bezahlen|zahlen|bestellen|kostenpflichtig|abonnieren|spenden|bieten|verlängern|aufladen|begleichen|einzahlen',
    'شراء|اشتر|دفع|سداد|سدد|تسديد(?!ات|ة)|تبرع|مزايدة|ابتياع|استئجار|[إا]يداع|[إا]تمام الطلب|(?<![ء-ي])(?:ال)?بيع(?![ء-ي])',
    '(?:سحب|اسحب|تحويل|حول|شحن|اشحن|تعبئة|[إا]ضافة) (?:ال)?(?:[أا]موال|رصيد|مبلغ|فلوس)|(?:تجديد|جدد) (?:ال)?اشتراك',
    'تسوية (?:ال)?(?:فاتورة|مستحق|مبلغ|رصيد|دين|حساب)|ترقية (?:ال)?(?:باقة|خطة|اشتراك|حساب)',
    // "Überweisen": to a pattern, its first letter is no letter
    'berweisen',
    '[購购][買买]|支付|付款|下[单單]|[結结][账帳]|[订訂][购購]|[订訂][阅閱]|[转轉][账帳]|捐[款赠贈]|出[价價]',
    '購入|支払|注文|送金|振込|寄付|入札|खरीद|भुगतान|ऑर्डर|सदस्यता|दान|बोली',
  ],
  /** A table or a haircut is booked for nothing, and a room is not. Only what the page says beside it tells. */
  book: [
    'book now|reserve|(?:complete|confirm|submit|finish) (?:your |my |the )?booking|reservar|réserver|buchen',
    'احجز|حجز ال[آا]ن|[預预][订訂]|予約する|बुक करें',
  ],
  delete: [
    'delete|remove|erase|wipe|destroy|discard|purge|shred|uninstall|deactivate|overwrite|terminate|end task|shut down',
    'replace (?:it|them|(?:the |this |your |existing )+files?)|(?:empty|move to) (?:the )?(?:recycle )?(?:bin|trash)',
    'clear (?:\\w+ )*(?:history|data|chats?|conversations?|messages|everything)|reset (?:\\w+ )*(?:pc|device|computer|phone)|factory (?:reset|settings)',
    'eliminar?|borrar?|suprimir|descartar|quitar|desinstalar|vaciar (?:la )?papelera|supprime[rz]|efface[rz]|retire[rz]',
    'vider (?:la )?corbeille|désinstaller|löschen|entfernen|verwerfen|deinstallieren|papierkorb (?:ent)?leeren',
    // Also to scan a code, and to write down what was said
    'ا?مسح(?! (?:ال)?(?:ضوئي|رمز|كود))|(?:[إا]فراغ|[أا]فرغ|تفريغ) (?:ال)?(?:سلة|مهملات|محذوفات)',
    'حذف|[إا]زالة|محو(?![ء-ي])|شطب|[إا]تلاف|(?<![ء-ي])(?:[أا]زل|امح|شيل)(?![ء-ي])|استبدال(?:ه|ها| (?:ال)?ملف)|الكتابة فوق',
    '[إا]عادة (?:تعيين|ضبط) (?:هذا )?(?:ال)?(?:كمبيوتر|حاسوب|جهاز|هاتف|مصنع)|[删刪]除|移除|削除|हटा|मिटा',
    ...UNSAVED,
  ],
  /** Somebody else, or a program, can do more from then on. */
  admit: [
    'make (?:an? )?(?:admin|owner)|ownership|collaborators?|(?:grant|allow|revoke|share) (?:\\w+ )?(?:access|control)|any(?:one|body) (?:with|who has) the link',
    'install|run anyway|(?:run|open|allow) this (?:\\w+ )?(?:file|app|program)|enable (?:\\w+ )?(?:content|macros)|trust the|make (?:\\w+ ){0,3}public|authori[sz]e',
    '(?:تعيين|ترقية) (?:ك|[إا]لى )?(?:ال)?(?:مشرف|مدير|مسؤول|مالك)|منح (?:ال)?(?:صلاحي|وصول|[إا]ذن)|تمكين (?:ال)?(?:محتوى|ماكرو)',
    'تشغيل على أي حال|تثبيت|تفويض|授[权權]|承認',
  ],
  /** Others hear of it. */
  send: [
    'publish|send|submit|post|order|confirm|unsubscribe|transfer|withdraw(?:al)?|deploy|merge|archive|share|reply|repost',
    'retweet|go live|hand in|turn in|apply now|forward (?:to|e-?mail|message)|release (?:the )?(?:funds|payment|money)|rsvp',
    'call|vote|invite|comment|approve|e-sign|sign (?:and|now|document|contract)',
    '(?:accept|agree to) (?:the |this )?(?:offer|quote|proposal|contract|invitation)|file (?:a |my |your |the )?(?:claim|complaint|return)',
    `(?:cancel|end|close) (?:(?:my |your |the )?${ENDED}|this \\w+)|(?:sign|log) out`,
    'enviar|envía|responder|publicar?|compartir|comparte|confirmar?|transferir|archivar|llamar|videollamada|invitar|comentar',
    'autorizar|aprobar|cancelar (?:mi |la |tu )?(?:suscripción|reserva|cuenta)|envoye[rz]|répondre|publie[rz]|partage[rz]',
    'confirme[rz]|valider|désabonner|transférer|archiver|appeler|appel (?:vidéo|vocal)|inviter|commenter|autoriser|approuver',
    'résilier|annuler (?:la |ma )?réservation|freigeben|archivieren|senden|absenden|abschicken|verschicken|antworten|posten',
    'veröffentlichen|teilen|bestätigen|kündigen|anrufen|(?:video|sprach)anruf|einladen|kommentieren|autorisieren|genehmigen|stornieren',
    `${ARABIC_SEND}|اطلب|ت[أا]كيد|[أا]رشفة|مشاركة|(?<![ء-ي])شارك|الرد|توقيع|ابد[أا] البث|مكالمة|اتصل ال[آا]ن|دعوة|تعليق(?!ات)`,
    '(?:تقديم|قدم|قبول|الموافقة على|اعتماد) (?:ال)?(?:طلب|شكوى|عرض|عقد|دعوة)|تسليم (?:ال)?(?:واجب|مهمة)',
    '[إا]لغاء (?:ال)?(?:اشتراك|حجز|حساب)|[إا]غلاق (?:ال)?حساب|[发發]送|[发發][布佈表]|回[复覆]|分享|[确確][认認]|提交|通[话話]',
    '邀[请請]|退[订訂]|送信|返信|投稿|公開|共有|確定|通話|招待|コメントする|解約',
    'भेज|जवाब दें|उत्तर दें|पोस्ट|प्रकाशित|साझा|शेयर|पुष्टि|कॉल करें|आमंत्रित|टिप्पणी करें',
  ],
} as const satisfies Record<string, readonly string[]>;

/** The same in an English sentence, besides or in place of what buttons are called. */
export const TOLD = {
  pay: 'pays?|paying|payment|purchase|buy|buying|(?<!\\bgit (?:[^ ]+ ){0,3})check ?out|donate|wire|place (?:the |an |my )?order|order now|transfer (?:money|funds)|send money',
  /** Near to paying: whoever switched the cards off is still asked. */
  subscribe: 'purchasing|subscribe|subscription|card number|credit card|debit card|cvv|billing',
  delete: 'deletes|deleting|removes|trash',
  send: 'send|reply|post|publish|tweet|submit',
};

/** A message to somebody, in words that a person says. */
export const SAYS_SENDING = { english: TOLD.send, arabic: ARABIC_SEND };

/** In what a step is given, these say that somebody hears of it, or pays. */
export const OUTWARD_VERBS =
  'send|e-?mail|reply|forward|publish|post|submit|tweet|share|message|dm|invite|deploy|pay|buy|order|checkout|subscribe|transfer';

/** All that acts on others, spends or cannot be taken back, as buttons name it. */
export const OUTWARD_NAMES: readonly string[] = Object.values(ACT_WORDS).flat();
