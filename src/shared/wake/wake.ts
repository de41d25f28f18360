// What the wake word's page, service and worker agree on.
import { ONBOARDING_SLIDES } from '../onboarding/slides.ts';
import type { Settings } from '../settings/settings.ts';

export const WAKE_PHRASES = ['hey dorvane', 'okay dorvane'] as const;

export const WAKE_SAMPLE_RATE = 16_000;
/** 80 ms: the audio travels, and is scored, in hops of this many samples. */
export const WAKE_HOP_SAMPLES = 1280;

export interface WakeOptions {
  /** A hop counts when its score is at least this. */
  threshold: number;
  /** How many hops in a row must count. */
  consecutive: number;
  cooldownMs: number;
  /** The probability of a voice that counts as speech. */
  vadThreshold: number;
  /** For how long speech is assumed after the last voiced hop. */
  speechTailMs: number;
  /** Off, every hop counts as voiced. */
  vadGate: boolean;
}

export const DEFAULTS: WakeOptions = {
  threshold: 0.999,
  consecutive: 2,
  cooldownMs: 3000,
  vadThreshold: 0.5,
  speechTailMs: 2000,
  vadGate: true,
};

/** The microphone opens for it from its own step of the welcome on, and never while the agent is off. */
export function listensForWakeWord({
  wakeWord,
  agentOffWithoutHelper,
  onboarding: { done, slide },
}: Pick<Settings, 'wakeWord' | 'agentOffWithoutHelper' | 'onboarding'>): boolean {
  const at = ONBOARDING_SLIDES.findIndex((known) => known === slide);
  return wakeWord && !agentOffWithoutHelper && (done || at >= ONBOARDING_SLIDES.indexOf('hotkeys'));
}

export function wakeTuning(sensitivity?: string): Pick<WakeOptions, 'threshold' | 'consecutive'> {
  const { threshold, consecutive } = DEFAULTS;
  if (sensitivity === 'eager') return { threshold: 0.99, consecutive };
  return { threshold: sensitivity === 'strict' ? 0.9995 : threshold, consecutive };
}

export interface WakeStatus {
  /** Its models are there. */
  installed: boolean;
  running: boolean;
  /** Its microphone has been opened. */
  hears: boolean;
  score: number;
  level: number;
  speech: boolean;
  fires: number;
  /** Of these, the ones that no check turned away. */
  answered: number;
  selfWakes: number;
  /** The program's own voice can be heard at this moment. */
  speakingNow: boolean;
  options: WakeOptions;
}
