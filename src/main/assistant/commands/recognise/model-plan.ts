// When a model may be asked for a plan, and what of its proposal is allowed to run.
import { clamp } from '../../../../shared/basics/numbers.ts';
import {
  asList,
  asNumber,
  asRecord,
  isRecord,
  oneOf,
  toText,
  type UnknownRecord,
} from '../../../../shared/basics/records.ts';
import { type ActionPlan, type ActionStep, keysStep } from '../../../../shared/commands/action-plan.ts';
import { hasArabic } from '../../../../shared/language/arabic.ts';
import { cutText } from '../../../../shared/text/cut.ts';
import { opensWith } from '../../../../shared/text/phrase-forms.ts';
import { openingWords } from '../../../../shared/text/phrases.ts';
import { splitWords } from '../../../../shared/text/strings.ts';
import { isWebLink } from '../../../../shared/text/web-link.ts';
import { logger } from '../../../core/log/logger.ts';
import { arabicPhrase } from './arabic-phrase.ts';
import { asksSomething, clean, endsInIntention } from './prepare.ts';

const log = logger('action');

const MODEL_FALLBACK_MAX_WORDS = 6;
const MAX_STEPS = 8;
const MAX_TEXT_CHARS = 300;
const MAX_LABEL_CHARS = 60;
const MAX_REPEAT = 100;
const MAX_WAIT_MS = 2000;
const DEFAULT_WAIT_MS = 150;

const PLAN_KINDS = ['open', 'new-tab', 'search', 'seek', 'media', 'submit', 'shortcut'] as const;
const APP_NAME = /^\w[\w .+-]{0,59}$/;
const COMBO = /^[a-z0-9+]{1,40}$/;

const IMPERATIVE = openingWords(
  'open|shut|launch|start|run|go|goto|switch|show|bring|pull|close|quit|exit|minimise|minimize|maximise|maximize',
  'play|pause|stop|resume|skip|rewind|forward|back|jump|scrub|mute|unmute|turn|volume|louder|quieter',
  'send|submit|search|google|look|find|copy|cut|paste|undo|redo|save|select|scroll|zoom|refresh|reload',
  'move|snap|split|screenshot|snip|type|press|hit|tap|click|focus|new|make|create|put|set|toggle',
  'enable|disable|next|previous|last|delete|clear|dismiss',
);

const IMPERATIVE_AR = opensWith(
  `(افتح~|اقفل~|اغلق~|سكر~|شغل~|وقف~|اوقف~|كمل~|انسخ~|الصق~|الزق~|قص~|احفظ~|حدد~|ظلل~|تراجع~|ارجع~|رجع~|الغي~|انزل~|اطلع~|كبر~|صغر~|علي~|
    وطي~|ارفع~|اخفض~|دور~|ابحث~|روح~|انتقل~|بدل~|غير~|امسح~|احذف~|اكتم~|خلي~|اضغط~|دوس~|حرك~|صور~)`,
);
/** Short imperatives fill every Arabic chat: "come home", "close the door". A command also names something here. */
const NAMES_A_THING_AR =
  /[a-z]{2}|(?<!\S)(?:كلم|سطر|سطور|جمل|فقر|نص|خط|صفح|ملف|جدول|خلي[هتا]|عمود|صف |لون|شباك|نافذ|شاش|تاب|تبويب|برنامج|تطبيق|موقع|صوت|فيديو|اغني)/i;

const DESTRUCTIVE_COMBOS = splitWords(
  `alt+f4 ctrl+f4 ctrl+w ctrl+shift+w ctrl+q ctrl+shift+q alt+x cmd+q cmd+w delete shift+delete ctrl+delete
   ctrl+shift+delete backspace shift+backspace ctrl+alt+delete win+l alt+f4+enter`,
);

/** Other names that the helper knows a key by. */
const SAME_KEY = new Map(
  Object.entries({
    control: 'ctrl',
    option: 'alt',
    return: 'enter',
    del: 'delete',
    cmd: 'win',
    meta: 'win',
    super: 'win',
    windows: 'win',
  }),
);

/** The same for every order and spelling of the same keys. */
function keySet(combo: string): string {
  const keys = combo
    .split('+')
    .filter(Boolean)
    .map((key) => SAME_KEY.get(key) ?? key);
  return [...new Set(keys)].toSorted().join('+');
}

function isArabicCommand(phrase: string): boolean {
  return IMPERATIVE_AR(phrase) && NAMES_A_THING_AR.test(phrase);
}

export function looksLikeCommand(utterance: string): boolean {
  const text = clean(utterance);
  const isImperative = hasArabic(text) ? isArabicCommand(arabicPhrase(text)) : IMPERATIVE.test(text);
  if (!isImperative || splitWords(text).length > MODEL_FALLBACK_MAX_WORDS) return false;
  return !endsInIntention(text) && !asksSomething(text);
}

function allowedKeys(step: UnknownRecord): ActionStep | null {
  const combo = toText(step.combo).trim().toLowerCase();
  if (!COMBO.test(combo)) return null;
  if (DESTRUCTIVE_COMBOS.map(keySet).includes(keySet(combo))) {
    log.warn(`refused a model-suggested ${combo} — the model may not close or delete anything`);
    return null;
  }
  return keysStep(combo, clamp(Math.round(asNumber(step.repeat, 1)), 1, MAX_REPEAT));
}

function allowedStep(step: UnknownRecord): ActionStep | null {
  switch (step.kind) {
    case 'launch':
    case 'focus': {
      const target = toText(step.target).trim();
      const isAllowed = target.length <= MAX_TEXT_CHARS && (isWebLink(target) || APP_NAME.test(target));
      return isAllowed ? { kind: step.kind, target } : null;
    }
    case 'keys':
      return allowedKeys(step);
    case 'text': {
      const text = toText(step.text);
      return text && text.length <= MAX_TEXT_CHARS ? { kind: 'text', text } : null;
    }
    case 'wait':
      return { kind: 'wait', ms: clamp(asNumber(step.ms, DEFAULT_WAIT_MS), 0, MAX_WAIT_MS) };
    default:
      return null;
  }
}

export function sanitiseModelPlan(candidate: unknown, utterance: string): ActionPlan | null {
  if (!isRecord(candidate)) return null;
  const steps = asList(candidate.steps)
    .slice(0, MAX_STEPS)
    .flatMap((step) => allowedStep(asRecord(step)) ?? []);
  if (steps.length === 0) return null;
  return {
    kind: oneOf(candidate.kind, PLAN_KINDS, 'shortcut'),
    label: cutText(toText(candidate.label).trim() || utterance, MAX_LABEL_CHARS),
    steps,
    precedingText: '',
    reason: 'model fallback',
  };
}
