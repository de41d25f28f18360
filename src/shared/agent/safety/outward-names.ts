// Words in the name of a button or a link that acts on others, spends money or cannot be taken back, in the languages
// that people dictate in.

export const OUTWARD_NAMES = [
  // English
  'publish|send|submit|post|delete|remove|buy|pay|purchase|checkout|order|confirm|subscribe|unsubscribe',
  'transfer|withdraw|deploy|merge|archive|share|reply|donate|bid|book now|reserve|repost|retweet',
  // Spanish
  'comprar|pagar|pedir|enviar|responder|publicar|compartir|eliminar|borrar|confirmar|suscribir(?:se|me)?',
  'transferir|donar|pujar|reservar|tramitar|finalizar (?:la )?compra',
  // French
  "acheter|payer|commander|envoyer|répondre|publier|partager|supprimer|effacer|confirmer|valider|s'abonner",
  'désabonner|transférer|virement|faire un don|donner|enchérir|réserver',
  // German
  'kaufen|bezahlen|zahlen|bestellen|kostenpflichtig|senden|absenden|abschicken|verschicken|antworten',
  'veröffentlichen|posten|teilen|löschen|entfernen|bestätigen|abonnieren|kündigen|überweisen|spenden|bieten|buchen',
].join('|');

/** "مسح" is also to scan a code, and "نشرة" a bulletin. */
export const ARABIC_DELETE = 'حذف|[إا]زالة|ا?مسح(?! (?:ضوئي|ال?رمز|ال?كود))';
export const ARABIC_SEND = '[إا]رسال|[أا]رسل|ابعت|نشر(?!ة)';

/** In scripts whose words have no edges that a pattern could find. */
export const OUTWARD_NAMES_ANYWHERE = [
  ARABIC_SEND,
  ARABIC_DELETE,
  'شراء|اشتر|دفع|سداد|اطلب|[إا]تمام الطلب|ت[أا]كيد|[أا]رشفة|مشاركة|الرد|تبرع|مزايدة|احجز',
  '(?:سحب|تحويل) (?:ال)?(?:[أا]موال|رصيد|مبلغ)',
  // Chinese
  '[购購][买買]|支付|付款|下[单單]|[结結][账帳]|[订訂][购購]|[发發]送|[发發][布佈]|回[复覆]|分享|[删刪]除|移除|[确確][认認]|提交',
  '[订訂][阅閱]|[转轉][账帳]|捐[款赠贈]|出[价價]|[预預][订訂]',
  // Japanese
  '購入|支払|注文|送信|返信|投稿|公開|共有|削除|確定|送金|振込|寄付|入札|予約する',
  // Hindi
  'खरीद|भुगतान|ऑर्डर|भेज|जवाब दें|उत्तर दें|पोस्ट|प्रकाशित|साझा|शेयर|हटा|मिटा|पुष्टि|सदस्यता|दान|बोली|बुक करें',
];
