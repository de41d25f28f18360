// Who can read a chat, in a picture and in words.
import { Globe, Lock, Mail, Users, type LucideIcon } from 'lucide-react';
import { isOneOf } from '../../../../shared/basics/records.ts';
import { ROOM_VISIBILITIES, type RoomVisibility } from '../../../../shared/team/workspace.ts';
import { phrase } from '../../../kit/language/phrase.ts';

const shareScopeIcons: Record<RoomVisibility, LucideIcon> = {
  private: Lock,
  team: Users,
  invited: Mail,
  public: Globe,
};

export const SHARE_SCOPES = [
  { scope: 'private', label: phrase('Only me') },
  { scope: 'team', label: phrase('All the team') },
  { scope: 'invited', label: phrase('Invited emails') },
  { scope: 'public', label: phrase('Public link (read-only)') },
] as const satisfies readonly { scope: RoomVisibility; label: string }[];

export function shareScopeIcon(visibility: string): LucideIcon | undefined {
  return isOneOf(visibility, ROOM_VISIBILITIES) ? shareScopeIcons[visibility] : undefined;
}
