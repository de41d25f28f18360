// Who can read a chat, in a picture and in words.
import { Globe, Lock, Mail, Users, type LucideIcon } from 'lucide-react';
import type { RoomVisibility } from '../../../../shared/team/workspace.ts';
import { phrase } from '../../../kit/language/phrase.ts';

export const shareScopeIcons: Partial<Record<string, LucideIcon>> = {
  private: Lock,
  team: Users,
  invited: Mail,
  public: Globe,
} satisfies Record<RoomVisibility, LucideIcon>;

export const SHARE_SCOPES = [
  { scope: 'private', label: phrase('Only me') },
  { scope: 'team', label: phrase('All the team') },
  { scope: 'invited', label: phrase('Invited emails') },
  { scope: 'public', label: phrase('Public link (read-only)') },
] as const satisfies readonly { scope: RoomVisibility; label: string }[];
