// The place of every block on the Settings page, by section.
import type { SettingsPane } from '../../../shared/settings/panes.ts';
import { phrase } from '../../kit/language/phrase.ts';

export type SettingsSection = SettingsPane['title'];

export interface BlockPlace<Name extends string = SettingsBlockName> {
  block: Name;
  /** A bar above the block. */
  heading?: string;
  /** Behind "More settings". */
  folded?: boolean;
}

export const SECTION_PLACES = {
  Keys: [{ block: 'ShortcutSheetRow' }, { block: 'KeysPane' }],
  'Voice & languages': [{ block: 'VoicePane' }],
  Text: [{ block: 'TextRows' }],
  Delivery: [{ block: 'DeliveryRows' }],
  Agent: [
    { block: 'AgentSettingsPane' },
    { block: 'WriteLikeMeStatus' },
    { block: 'TelegramAgentSettings' },
    { block: 'RealWorldSettings' },
    { block: 'PersonaSettings' },
    { block: 'ConnectedServicesRow', heading: phrase('YOUR ACCOUNTS') },
    { block: 'BrowserHelperPanel', heading: phrase('YOUR BROWSER'), folded: true },
    { block: 'McpServersSettings', heading: phrase('EXTRA TOOLS FOR THE AGENT'), folded: true },
  ],
  Appearance: [{ block: 'SidebarSettings' }, { block: 'AppLanguageRow' }, { block: 'AppearancePane' }],
  Sounds: [{ block: 'SoundsPane' }],
  Account: [{ block: 'AccountPane' }],
  Privacy: [{ block: 'PrivacyPane' }],
  Updates: [{ block: 'UpdatesPane' }],
  Help: [
    { block: 'SendFeedbackBlock' },
    { block: 'GuidanceRows' },
    { block: 'DataFolderRow' },
    { block: 'ChangelogRow' },
    { block: 'GrowSettings', heading: phrase('TIPS AND REMINDERS') },
  ],
  Advanced: [{ block: 'AdvancedRows' }, { block: 'UpdateSourceFolder' }],
} as const satisfies Record<SettingsSection, readonly BlockPlace<string>[]>;

export type SettingsBlockName = (typeof SECTION_PLACES)[SettingsSection][number]['block'];
