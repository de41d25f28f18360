// Whether the agent may take the screen over or must work beside the person, and whether they want to watch.
import { phrases } from '../../../../shared/agent/safety/phrases.ts';
import type { Unsubscribe } from '../../../../shared/basics/emitter.ts';
import { Slot } from '../../../../shared/basics/slot.ts';
import type { Settings } from '../../../../shared/settings/settings.ts';

export interface BackgroundWork {
  background: boolean;
  /** A screen step waits until the person has been away for a minute, instead of asking. */
  awayOnly: boolean;
  /** Screen steps go without asking. */
  alwaysAllowed?: boolean;
}

const WANTS_TO_SEE = phrases(
  [
    'show (?:me|it|us)|let me (?:see|watch|look)|(?:bring|pull) (?:it )?up',
    'open (?:it |this |that |them )?for me|put (?:it )?on (?:the |my )?screen|play|watch',
  ],
  ['[أا]رني|ورجيني|وريني|فرجيني|(?:اعرض|افتح) ?لي|شغّ?ل|خليني ?اشوف'],
);

const reader = new Slot<() => BackgroundWork>('backgroundWork');

export function backgroundWorkOf(settings: Partial<Settings>): BackgroundWork {
  return {
    background: settings.agentBackground !== false,
    awayOnly: settings.agentScreenWhenAway === true,
    alwaysAllowed: settings.agentScreenPermission === 'always',
  };
}

export function configureBackgroundWork(read: () => BackgroundWork): Unsubscribe {
  return reader.fill(read);
}

/** Read afresh at every use. When the settings cannot be read, the screen is left to the person. */
export function backgroundWork(): BackgroundWork {
  try {
    return reader.current?.() ?? { background: false, awayOnly: false };
  } catch {
    return { background: true, awayOnly: false };
  }
}

/** Whether a request asks to be shown something, which then comes to the front even in background work. */
export function wantsToSee(text: string): boolean {
  return WANTS_TO_SEE.test(text);
}
