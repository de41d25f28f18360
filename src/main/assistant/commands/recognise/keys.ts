// The commands that are one key combination, looked up in the tables.
import { type ActionPlan, keysStep, rulePlan } from '../../../../shared/commands/action-plan.ts';
import { hasArabic, normalizeForMatch } from '../../../../shared/language/arabic.ts';
import { anyOf } from '../../../../shared/text/word-sets.ts';
import { ARABIC_INDEX } from '../tables/arabic-commands.ts';
import { forms } from '../../../../shared/text/phrase-forms.ts';
import {
  APP_SHORTCUTS,
  BROWSER_SHORTCUTS,
  MEDIA_KEYS,
  type ShortcutRow,
  SHORTCUTS,
} from '../tables/shortcuts.ts';
import { type CommandContext, inBrowser } from './context.ts';

const MAX_ARABIC_FILLERS = 3;
const AR_FILLER_START = new RegExp(`^${anyOf('يلا, طيب, خلاص, ممكن, لو سمحت, من فضلك')} `);
const AR_FILLER_END = new RegExp(` ${anyOf('لو سمحت, من فضلك, بقي, يلا, كده, دلوقتي')}$`);

const SEND = forms(
  '(send|submit) [it|this|that|the message|the msg] [now|again]; (press|hit) (enter|return|send); sindit; sind it; sendit',
);

export function sendPlan(reason: string): ActionPlan {
  return rulePlan('submit', 'Sent', [keysStep('enter')], reason);
}

export function matchSend(text: string): ActionPlan | null {
  return SEND(text) ? sendPlan('spoken send') : null;
}

export function matchArabic(text: string): ActionPlan | null {
  if (!hasArabic(text)) return null;
  let phrase = normalizeForMatch(text);
  for (let round = 0; round < MAX_ARABIC_FILLERS; round++) {
    phrase = phrase.replace(AR_FILLER_START, '').replace(AR_FILLER_END, '');
  }
  const row = ARABIC_INDEX().get(phrase);
  if (!row) return null;
  const reason = row.kind === 'submit' ? 'spoken send (arabic)' : `arabic shortcut ${row.combo}`;
  return rulePlan(row.kind ?? 'shortcut', row.label, [keysStep(row.combo, row.repeat)], reason);
}

function shortcutIn(rows: readonly ShortcutRow[], text: string, reason: string): ActionPlan | null {
  const row = rows.find(({ matches }) => matches(text));
  return row ? rulePlan('shortcut', row.label, [keysStep(row.combo)], `${reason} ${row.combo}`) : null;
}

export function matchAppShortcut(text: string, context: CommandContext): ActionPlan | null {
  for (const { name, applies, rows } of APP_SHORTCUTS) {
    const plan = applies(context) && shortcutIn(rows, text, `${name} shortcut`);
    if (plan) return plan;
  }
  return null;
}

export function matchMediaKey(text: string): ActionPlan | null {
  const row = MEDIA_KEYS.find(({ matches }) => matches(text));
  return row ? rulePlan('media', row.label, [keysStep(row.combo, row.repeat)], row.reason) : null;
}

export function matchShortcut(text: string, context: CommandContext): ActionPlan | null {
  const ofBrowser = inBrowser(context) ? shortcutIn(BROWSER_SHORTCUTS, text, 'shortcut') : null;
  return ofBrowser ?? shortcutIn(SHORTCUTS, text, 'shortcut');
}
