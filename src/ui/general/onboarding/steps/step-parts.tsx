// What every step is given, and the pieces its screen is made of.
import type { ReactNode, Ref } from 'react';
import type { SlideId } from '../../../../shared/onboarding/slides.ts';
import { CheckMark } from '../../../kit/brand/brand-marks.tsx';
import type { Settings } from '../../../../shared/settings/settings.ts';
import type { SettingsAccess } from '../../../kit/data/use-settings.ts';
import { pushKeyLabel as spellKeyCombo } from '../../../kit/keys/key-names.ts';
import { TemplateText } from '../../../kit/language/template-text.tsx';
import type { AccountGateState } from '../../../shell/gates/use-account-gate.ts';
import type { OnboardingTexts } from '../texts/english.ts';
import styles from './steps.module.css';

export interface StepProps extends SettingsAccess {
  texts: OnboardingTexts;
  gate: AccountGateState;
  left: readonly SlideId[];
  /** The step's work is done, and the flow may move on. */
  onDone: () => void;
  /** A choice was made, or the step was seen. The flow stays, unless `onDone` is to follow by itself: `goesOn`. */
  onReady: (goesOn?: boolean) => void;
  /** The user asked to move on. */
  onComplete: () => void;
  /** From the last step to one that was skipped, and back. */
  onVisit: (slide: SlideId) => void;
  /** The language step's own: what the primary button runs there, and how it says that it has saved. */
  confirmRef: Ref<() => void>;
  onLanguages: (first: string) => void;
}

export function StepHeading({ title, lede }: { title: string; lede: ReactNode }) {
  return (
    <header className={styles.heading}>
      <h1 id="step-title">{title}</h1>
      <p>{lede}</p>
    </header>
  );
}

/** A text whose placeholders are stored chords, drawn as keys. An empty chord is push-to-talk's default. */
export function WithKeys({ text, chords }: { text: string; chords: Record<string, string> }) {
  const slots = Object.entries(chords).map(([name, chord]) => [
    name,
    <kbd key={name} className={styles.chord} dir="ltr">
      {spellKeyCombo(chord)}
    </kbd>,
  ]);
  return <TemplateText text={text} slots={Object.fromEntries(slots)} />;
}

/** The key that calls the agent: Caps Lock, unless that is off. Its chord is empty where no key does. */
export function agentKeyOf({ agentHotkey, agentHotkeyAlt, agentKeyMode }: Settings) {
  return { chord: agentHotkeyAlt || agentHotkey, isHeld: agentKeyMode === 'hold' };
}

/** Mint with a check once it holds, and a plain dot until then. */
export function Tick({ on = true }: { on?: boolean }) {
  return (
    <span className={styles.tick} data-on={on}>
      {on && <CheckMark size={12} />}
    </span>
  );
}

export function DoneLine({ on = true, children }: { on?: boolean; children: ReactNode }) {
  return (
    <p role="status" className={styles.doneLine} data-on={on}>
      <Tick on={on} />
      <span>{children}</span>
    </p>
  );
}

/** A boxed row: a title, a line under it, and a control or a tick at its end. */
export function BoxedRow({ title, end, children }: { title: string; end?: ReactNode; children: ReactNode }) {
  return (
    <div className={styles.boxed}>
      <div>
        <strong>{title}</strong>
        <p aria-live="polite">{children}</p>
      </div>
      {end}
    </div>
  );
}
