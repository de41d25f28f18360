// Guards every way into the memory. A credential is never written down, and a sensitive subject only on the user's
// own word. The rules know what facts about a person look like; secrets in tool results are found by the wallet.
import { KEY_SHAPES } from '../../../../shared/credentials/key-shapes.ts';
import type { SensitiveCategory } from '../../../../shared/memory/sensitive.ts';
import { wholeWords } from '../../../../shared/text/phrases.ts';

export interface FactClassification {
  /** It holds a credential or a payment detail. */
  drop: boolean;
  /** What that is, such as "a password". */
  dropped: string | null;
  sensitive: SensitiveCategory | null;
}

/** Two words that are also written as one, or with a hyphen or an underscore. */
const joined = (...phrases: string[]) => phrases.join('|').replaceAll(' ', String.raw`[\s_-]?`);
const loose = (phrase: string) => phrase.replaceAll(' ', String.raw`[\x20-]?`);

/** The first rule that finds something names the kind. */
const SECRETS: readonly (readonly [kind: string, found: RegExp])[] = [
  ['a password', wholeWords('password|passphrase|passcode|pwd')],
  ['a PIN', /\b(?:pin|passcode)\s*(?:number|code|is|:)/i],
  [
    'an API key',
    wholeWords(
      joined('api key', 'secret key', 'access token', 'auth token', 'bearer token', 'client secret'),
    ),
  ],
  ['a private key', wholeWords(joined('private key', 'ssh key', 'signing key'))],
  ['a PEM block', /-----BEGIN [A-Z ]*PRIVATE KEY-----/i],
  ['a wallet recovery phrase', wholeWords('seed phrase|recovery phrase|mnemonic phrase|wallet seed')],
  [
    'a two-factor code',
    wholeWords(`2fa|otp|${loose('two factor')}|${loose('one time')} (?:code|password)|backup codes?`),
  ],
  ['a card number', wholeWords('card number|credit card|debit card|cvv|cvc|security code|expiry date')],
  ['bank details', wholeWords('iban|sort code|routing number|account number|swift code|bic')],
  // Newer keys go on with hyphens and underscores, so no word needs to end here.
  ['an API token', /\b[spr]k[-_](?:(?:live|test|proj)[-_])?[A-Za-z0-9]{16}/],
  ['a GitHub token', /\bgh[opusr]_[A-Za-z0-9]{20,}\b/],
  ['an AWS key', /\b(?:AKIA|ASIA)[A-Z0-9]{12,}\b/],
  ['a Google API key', /\bAIza[\w-]{30}/],
  ['a Slack token', /\bxox[abeprs]-[A-Za-z0-9-]{10}/],
  ['a JSON web token', /\beyJ[\w-]{10,}\.[\w-]{10,}\./],
  ...KEY_SHAPES.map(({ source }) => ['an API token', new RegExp(source)] as const),
  ['a card number', /\b(?:\d[ -]?){13,19}\b/],
  // The most usual of them in Arabic.
  ['a password', /(?:كلم[ةه] (?:ال)?(?:سر|مرور)|باسوو?رد)(?!\p{L})/u],
  ['a PIN', /الرقم السر[يى](?!\p{L})/u],
  ['a card number', /رقم (?:ال)?(?:فيزا|كارت|بطاق[ةه] (?:ال)?ائتمان)/],
  ['bank details', /رقم (?:ال)?حساب|[اآ]يبان/],
];

/** Money at work is no secret of the user's. */
const WORK_FINANCE = wholeWords(
  'client|customer|campaign|attribution|dashboard|analytics|funnel|product|saas|subscription tier|pricing page',
  'invoice template',
);

const STREET = 'street|st|road|rd|avenue|ave|lane|ln|drive|dr|close|court|way';
const LOCATION = new RegExp(
  [
    String.raw`\b(?:lives? at|home address|house number)\b`,
    String.raw`\b(?:flat |apt\.? ?)\d`,
    String.raw`\b\d+\s+[A-Z][a-z]+\s+(?:${STREET})\b`,
    // A British and an American postcode.
    String.raw`\b[A-Z]{1,2}\d[A-Z\d]?\s*\d[A-Z]{2}\b`,
    String.raw`\b\d{5}(?:-\d{4})?\b`,
  ].join('|'),
);

const SENSITIVE: readonly (readonly [SensitiveCategory, RegExp, unless?: RegExp])[] = [
  [
    'health',
    wholeWords(
      'diagnosis|diagnosed|medication|prescribed|prescription|therapy|therapist|counselling|psychiatrist|adhd|autism',
      'autistic|dyslexia|dyslexic|depression|depressed|anxiety|bipolar|ptsd|burnout|chronic|disability|disabilities',
      'disabled|illness|surgery|hospital|cancer|diabetes|diabetic|epilepsy|epileptic|migraine|insomnia|allergy',
      'allergic|allergies|pregnant|pregnancy|miscarriage|fertility|menopause|mental health|sick leave|long covid',
    ),
  ],
  [
    'sexuality',
    wholeWords(
      'sexual orientation|sexuality|gay|lesbian|bisexual|asexual|pansexual|queer|lgbt|lgbtq|transgender',
      `${loose('non binary')}|gender identity|came out|coming out`,
    ),
  ],
  [
    'religion',
    wholeWords(
      'religion|religious|faith|church|mosque|synagogue|temple|muslim|islam|christian|catholic|protestant|jewish',
      'judaism|judaic|hindu|sikh|buddhism|buddhist|atheism|atheist|agnostic|prays|prayer|praying|ramadan|lent',
      'sabbath|kosher|halal|baptism|baptised',
    ),
  ],
  [
    'politics',
    wholeWords(
      'politics|political|politically|vote|votes|voted|voting|election|referendum|labour party|conservative party',
      `tory|lib dem|democrat|republican|${loose('left wing')}|${loose('right wing')}|socialism|socialist|communism`,
      'communist|activism|activist|protest|protests|protested|protesting|trade union|brexit',
    ),
  ],
  [
    'legal',
    wholeWords(
      'lawsuit|litigation|suing|sued|court case|tribunal|solicitor|barrister|attorney|divorce|divorced|divorcing',
      'custody|arrested|convicted|criminal record|probation|restraining order|deportation|asylum|visa status',
      'immigration status|settlement agreement',
    ),
  ],
  [
    'identity',
    wholeWords(
      "passport|national insurance|ni number|social security|ssn|driving licence|driver'?s license|nhs number|tax id",
      'tax identification|date of birth|dob|birth certificate',
    ),
  ],
  [
    'finances',
    wholeWords(
      'salary|salaries|my income|earns?\\s*[£$€]|takes? home|net worth|in debt|debt|debts|mortgage|overdraft',
      'credit score|bankrupt|loan repayments?|savings account|pension|inheritance|benefits claim|universal credit',
      'financial trouble|financial difficulty',
    ),
    WORK_FINANCE,
  ],
  ['location', LOCATION],
];

/** The kind of credential that the text holds. */
export function secretsIn(text: string): string | null {
  return SECRETS.find(([, found]) => found.test(text))?.[0] ?? null;
}

function sensitiveIn(text: string): SensitiveCategory | null {
  return SENSITIVE.find(([, found, unless]) => found.test(text) && !unless?.test(text))?.[0] ?? null;
}

export function classify(text: string): FactClassification {
  const dropped = secretsIn(text);
  return { drop: dropped !== null, dropped, sensitive: dropped === null ? sensitiveIn(text) : null };
}
