// The icon beside each section of the Settings page.
import {
  Bot,
  CircleHelp,
  Keyboard,
  Languages,
  Palette,
  RefreshCw,
  ShieldCheck,
  SlidersHorizontal,
  TextCursorInput,
  Type,
  UserRound,
  Volume2,
  type LucideIcon,
} from 'lucide-react';
import type { SettingsSection } from './block-places.ts';

export const SECTION_ICONS: Record<SettingsSection, LucideIcon> = {
  Keys: Keyboard,
  'Voice & languages': Languages,
  Text: Type,
  Delivery: TextCursorInput,
  Agent: Bot,
  Appearance: Palette,
  Sounds: Volume2,
  Account: UserRound,
  Privacy: ShieldCheck,
  Updates: RefreshCw,
  Help: CircleHelp,
  Advanced: SlidersHorizontal,
};
