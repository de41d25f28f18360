// Places inside a pane that belong to another feature. A place without a row stays empty.
import { useSettings, type SettingsAccess } from '../../kit/data/use-settings.ts';
import { Deferred, ViewCache, type ViewLoader } from '../../kit/layout/deferred.tsx';

type InnerBlockName =
  /** Keys, folded: the shortcuts for naming a song and reading aloud. */
  | 'ListeningShortcuts'
  /** Voice & languages, folded. */
  | 'AgentVoiceSettings'
  /** Agent: whether terminals show, and which coding agent is used. */
  | 'CodingAgentPicker'
  /** Agent, folded. These three bring their own headings. */
  | 'SavedLogins'
  | 'MemorySettings'
  | 'SongSettings';

const INNER_BLOCKS: Partial<Record<InnerBlockName, ViewLoader<SettingsAccess>>> = {
  AgentVoiceSettings: async () => (await import('./voice/agent-voice.tsx')).AgentVoiceSettings,
  CodingAgentPicker: async () => (await import('./agent/coding-agent-picker.tsx')).CodingAgentPicker,
  ListeningShortcuts: async () => (await import('./keys/listening-shortcuts.tsx')).ListeningShortcuts,
  SavedLogins: async () => (await import('../../agent/memory/saved-logins.tsx')).SavedLogins,
  MemorySettings: async () => (await import('../../agent/memory/memory-settings.tsx')).MemorySettings,
  SongSettings: async () => (await import('./agent/song-settings.tsx')).SongSettings,
};

const views = new ViewCache<SettingsAccess>();

export function InnerBlock({ name }: { name: InnerBlockName }) {
  const access = useSettings();
  const loader = INNER_BLOCKS[name];
  return loader && <Deferred cache={views} loader={loader} props={access} fallback={<div aria-busy />} />;
}
