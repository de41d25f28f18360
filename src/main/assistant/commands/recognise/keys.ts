// The commands that are one key combination, looked up in the tables.
import { type ActionPlan, keysStep, rulePlan } from '../../../../shared/commands/action-plan.ts';
import { lazy } from '../../../../shared/basics/lazy.ts';
import { hasArabic, normalizeForMatch } from '../../../../shared/language/arabic.ts';
import { forms } from '../../../../shared/text/phrase-forms.ts';
import { doneLabel } from '../tables/done-texts.ts';
import { ARABIC_SEND } from '../tables/send-tokens.ts';
import {
  APP_SHORTCUTS,
  BROWSER_SHORTCUTS,
  DELETED_WORDS,
  MEDIA_KEYS,
  NEW_LINES,
  type ShortcutRow,
  SHORTCUTS,
} from '../tables/shortcuts.ts';
import { arabicPhrase, arabicWords } from './arabic-phrase.ts';
import { type CommandContext, inBrowser } from './context.ts';
import { englishLength, spokenDuration } from './numbers.ts';

const SEND_AR = lazy(() => new Set(ARABIC_SEND.split(',').map(normalizeForMatch)));
const PRESS_ENTER_AR = forms('(اضغط~|دوس~|انقر~) [علي] (انتر|ادخال|ارسال|enter)');
/** «ابعت رسالة» and «ابعتله الرسالة» are said to somebody. */
const SEND_THE_MESSAGE_AR = forms('(ابعت|ابعتي|ابعث|ابعثي|ارسل|ارسلي) الرساله');

const SEND = forms(
  '(send|submit) [it|this|that|the message|the msg] [now|again]; (press|hit) (enter|return|send); sindit; sind it; sendit',
);

/** Whether Enter sent anything depends on the program, so the user is told of the key alone. */
export function sendPlan(reason: string): ActionPlan {
  const plan = rulePlan('submit', 'Sent', [keysStep('enter')], reason);
  return { ...plan, words: doneLabel('Pressed Enter') };
}

export function matchSend(text: string): ActionPlan | null {
  if (SEND(text)) return sendPlan('spoken send');
  if (!hasArabic(text)) return null;
  const words = arabicWords(text);
  const isSend = SEND_AR().has(words) || SEND_THE_MESSAGE_AR(words) || PRESS_ENTER_AR(arabicPhrase(text));
  return isSend ? sendPlan('spoken send (arabic)') : null;
}

/** Finds the row that the text asks for, in either language or both mixed. */
function rowFor<Row extends Pick<ShortcutRow, 'matches' | 'inArabic'>>(
  rows: readonly Row[],
  text: string,
): Row | undefined {
  if (!hasArabic(text)) return rows.find(({ matches }) => matches(text));
  const phrase = arabicPhrase(text);
  return rows.find(({ matches, inArabic }) => (hasArabic(phrase) ? inArabic?.(phrase) : matches(phrase)));
}

/** In a chat, Enter alone would send what is written so far. */
export function matchNewLine(text: string, { surface }: CommandContext): ActionPlan | null {
  const row = rowFor(NEW_LINES, text);
  const combo = surface === 'chat' ? 'shift+enter' : 'enter';
  return row ? rulePlan('shortcut', doneLabel(row.label), [keysStep(combo, row.repeat)], 'new line') : null;
}

export function matchDeletedWords(text: string): ActionPlan | null {
  const isArabic = hasArabic(text);
  const found = isArabic ? DELETED_WORDS.inArabic(arabicPhrase(text)) : DELETED_WORDS.matches(text);
  if (!found) return null;
  // «كلمتين» says its number itself.
  const count = found.COUNT ? spokenDuration(englishLength(found.COUNT)) : 2;
  return count && count <= DELETED_WORDS.most
    ? rulePlan(
        'shortcut',
        doneLabel('Deleted last words'),
        [keysStep(DELETED_WORDS.combo, count)],
        'words by number',
      )
    : null;
}

function shortcutIn(rows: readonly ShortcutRow[], text: string, reason: string): ActionPlan | null {
  const row = rowFor(rows, text);
  if (!row) return null;
  const { combo, label, until } = row;
  const step = { ...keysStep(combo), ...(until && { until }) };
  return rulePlan('shortcut', doneLabel(label), [step], `${reason} ${combo}`);
}

export function matchAppShortcut(text: string, context: CommandContext): ActionPlan | null {
  for (const { name, applies, rows } of APP_SHORTCUTS) {
    const plan = applies(context) && shortcutIn(rows, text, `${name} shortcut`);
    if (plan) return plan;
  }
  return null;
}

export function matchMediaKey(text: string): ActionPlan | null {
  const row = rowFor(MEDIA_KEYS, text);
  return row ? rulePlan('media', doneLabel(row.label), [keysStep(row.combo, row.repeat)], row.reason) : null;
}

export function matchShortcut(text: string, context: CommandContext): ActionPlan | null {
  const ofBrowser = inBrowser(context) ? shortcutIn(BROWSER_SHORTCUTS, text, 'shortcut') : null;
  return ofBrowser ?? shortcutIn(SHORTCUTS, text, 'shortcut');
}
