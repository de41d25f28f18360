// The icon of each page in the navigation.
import {
  AudioLines,
  BookOpen,
  Bot,
  BrainCircuit,
  BriefcaseBusiness,
  Building2,
  CalendarClock,
  Flame,
  FolderOpen,
  Headphones,
  House,
  LayoutGrid,
  MessageCircleQuestion,
  MessagesSquare,
  Palette,
  Plug,
  Puzzle,
  Share2,
  StickyNote,
  TextQuote,
  Trophy,
  Video,
  Wallet,
  type LucideIcon,
} from 'lucide-react';
import { createElement } from 'react';

const pageIcons: Partial<Record<string, LucideIcon>> = {
  home: House,
  ask: MessageCircleQuestion,
  agent: Bot,
  'team-chat': MessagesSquare,
  study: BookOpen,
  notes: StickyNote,
  dictionary: BookOpen,
  wallet: Wallet,
  reader: Headphones,
  jobs: BriefcaseBusiness,
  scheduled: CalendarClock,
  meetings: Video,
  integrations: Plug,
  skills: Puzzle,
  snippets: TextQuote,
  'voice-shortcuts': AudioLines,
  styles: Palette,
  folders: FolderOpen,
  progress: Flame,
  leaderboard: Trophy,
  workspace: Building2,
  'shared-memory': Share2,
  'business-memory': BrainCircuit,
};

export function PageIcon({ id, size = 19 }: { id: string; size?: number }) {
  return createElement(pageIcons[id] ?? LayoutGrid, { size, strokeWidth: 1.8, 'aria-hidden': true });
}
