// The screen and the emblem of every step that is built. The welcome passes over a step without a row.
import {
  AppWindow,
  AudioLines,
  BookUser,
  Bot,
  CloudDownload,
  HeartHandshake,
  Keyboard,
  KeyRound,
  Languages,
  Mic,
  PartyPopper,
  Plug,
  Puzzle,
  ShieldCheck,
  SpellCheck,
  Zap,
  type LucideIcon,
} from 'lucide-react';
import type { ComponentType } from 'react';
import type { SlideId } from '../../../shared/onboarding/slides.ts';
import { LanguageStep } from './language/language-step.tsx';
import { DatasetConsentStep, PrivacyStep, SignInStep } from './steps/account-steps.tsx';
import { BrowserHelperStep } from './steps/browser-helper-step.tsx';
import { ConnectionsStep } from './steps/connections-step.tsx';
import { DoneStep } from './steps/done-step.tsx';
import { FirstJobStep } from './steps/first-job-step.tsx';
import { MemoryStep } from './steps/memory-step.tsx';
import { DictationTryStep, SayItStep } from './steps/practice-steps.tsx';
import { DefaultAppsStep, DictationModeStep, ShortcutsStep } from './steps/preference-steps.tsx';
import { BackgroundStep, KeysStep } from './steps/readiness-steps.tsx';
import type { StepProps } from './steps/step-parts.tsx';

export const STEP_SCREENS: Record<SlideId, { Screen: ComponentType<StepProps>; icon: LucideIcon }> = {
  language: { Screen: LanguageStep, icon: Languages },
  signin: { Screen: SignInStep, icon: KeyRound },
  privacy: { Screen: PrivacyStep, icon: ShieldCheck },
  mode: { Screen: DictationModeStep, icon: Zap },
  shortcuts: { Screen: ShortcutsStep, icon: Keyboard },
  dictation: { Screen: DictationTryStep, icon: Mic },
  job: { Screen: FirstJobStep, icon: Bot },
  permissions: { Screen: ConnectionsStep, icon: Plug },
  defaults: { Screen: DefaultAppsStep, icon: AppWindow },
  chrome: { Screen: BrowserHelperStep, icon: Puzzle },
  memory: { Screen: MemoryStep, icon: BookUser },
  hotkeys: { Screen: KeysStep, icon: AudioLines },
  'say-it': { Screen: SayItStep, icon: SpellCheck },
  background: { Screen: BackgroundStep, icon: CloudDownload },
  'dataset-consent': { Screen: DatasetConsentStep, icon: HeartHandshake },
  done: { Screen: DoneStep, icon: PartyPopper },
};
