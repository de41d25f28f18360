// "Skip back ten seconds", as the key presses of the player that is in front.
import {
  type ActionPlan,
  type ActionStep,
  keysStep,
  rulePlan,
} from '../../../../shared/commands/action-plan.ts';
import { hasArabic } from '../../../../shared/language/arabic.ts';
import { forms } from '../../../../shared/text/phrase-forms.ts';
import { doneLabel } from '../tables/done-texts.ts';
import { arabicPhrase } from './arabic-phrase.ts';
import { type CommandContext, inBrowser, showsSite } from './context.ts';
import { englishLength, spokenDuration } from './numbers.ts';

type Direction = 'back' | 'forward';

interface SeekProfile {
  name: string;
  /** Largest first. */
  jumps: readonly ({ seconds: number } & Record<Direction, string>)[];
}

const MAX_SEEK_SECONDS = 3600;

function arrows(seconds: number, modifier = '') {
  return { seconds, back: `${modifier}left`, forward: `${modifier}right` };
}

const SEEK_YOUTUBE: SeekProfile = {
  name: 'YouTube',
  jumps: [{ seconds: 10, back: 'j', forward: 'l' }, arrows(5)],
};
const SEEK_VLC: SeekProfile = {
  name: 'VLC',
  jumps: [arrows(60, 'ctrl+'), arrows(10, 'alt+'), arrows(3, 'shift+')],
};
const SEEK_TEN: SeekProfile = { name: 'player', jumps: [arrows(10)] };
const SEEK_HTML5: SeekProfile = { name: 'video', jumps: [arrows(5)] };

const TEN_SECOND_PLAYER = /mpc|^wmplayer$|^potplayermini64$/i;
const TEN_SECOND_SITE = /netflix|prime video|disney|hulu|max\b/i;

function seekForms(directions: string) {
  return forms(
    `[go|skip|jump|move|scrub] (${directions}) [this|the] [video|clip|track|song] [by|for] AMOUNT`,
  );
}

const BACK = seekForms('back|backward|backwards|rewind');
const FORWARD = seekForms('forward|forwards|ahead|skip');
const MEDIUM_AR = '[فيديو|مقطع|اغنيه|حلقه|فيلم]';
const BACK_AR = forms(`(ارجع~|رجع~) ${MEDIUM_AR} [ورا|لورا] AMOUNT [ورا|لورا]`);
const FORWARD_AR = forms(`(قدم~|تقدم~|فوت~|عدي~|سرع~) ${MEDIUM_AR} [قدام|لقدام] AMOUNT [قدام|لقدام]`);
const PLAIN_AMOUNT = /^[\w\s.-]+$/;
/** "Go back ten years", "skip two chapters", "back in five minutes" */
const OTHER_UNIT = /^in\b|\b(?:day|week|month|year|step|page|chapter|episode)s?\b/i;

function seekProfile(context: CommandContext): SeekProfile {
  if (context.process.toLowerCase() === 'vlc') return SEEK_VLC;
  if (TEN_SECOND_PLAYER.test(context.process)) return SEEK_TEN;
  if (showsSite(context, 'youtube')) return SEEK_YOUTUBE;
  return inBrowser(context) && !TEN_SECOND_SITE.test(context.title) ? SEEK_HTML5 : SEEK_TEN;
}

function seekSteps({ jumps }: SeekProfile, direction: Direction, seconds: number): ActionStep[] {
  const steps: ActionStep[] = [];
  let left = seconds;
  for (const jump of jumps) {
    const presses = Math.floor(left / jump.seconds);
    if (presses > 0) steps.push(keysStep(jump[direction], presses));
    left %= jump.seconds;
  }
  const smallest = jumps.at(-1);
  if (left > 0 && smallest) steps.push(keysStep(smallest[direction], 1));
  return steps;
}

function readSeek(text: string): { direction: Direction; amount: string } | null {
  const phrase = hasArabic(text) ? arabicPhrase(text) : null;
  const back = (phrase ? BACK_AR(phrase) : BACK(text))?.AMOUNT;
  const amount = back ?? (phrase ? FORWARD_AR(phrase) : FORWARD(text))?.AMOUNT;
  if (!amount) return null;
  return { direction: back ? 'back' : 'forward', amount: phrase ? englishLength(amount) : amount };
}

export function matchSeek(text: string, context: CommandContext): ActionPlan | null {
  const { direction, amount = '' } = readSeek(text) ?? {};
  if (!PLAIN_AMOUNT.test(amount) || OTHER_UNIT.test(amount)) return null;
  const seconds = spokenDuration(amount) ?? 0;
  if (!direction || seconds <= 0 || seconds > MAX_SEEK_SECONDS) return null;
  const profile = seekProfile(context);
  const label = doneLabel(direction === 'back' ? 'Rewound {n}s' : 'Skipped {n}s', { n: seconds });
  return rulePlan(
    'seek',
    label,
    seekSteps(profile, direction, seconds),
    `${profile.name} seek ${direction} ${seconds}s`,
  );
}
