// The sections of the Settings page, and the place of every block in them.
import { phrase } from '../../kit/language/phrase.ts';

export interface BlockPlace<Name extends string = SettingsBlockName> {
  block: Name;
  /** A bar above the block. */
  heading?: string;
  /** Behind "More settings". */
  folded?: boolean;
}

export const SECTION_PLACES = [
  { section: phrase('Keys'), places: [{ block: 'ShortcutSheetRow' }, { block: 'KeysPane' }] },
  { section: phrase('Voice & languages'), places: [{ block: 'VoicePane' }] },
  { section: phrase('Text'), places: [{ block: 'TextRows' }] },
  { section: phrase('Delivery'), places: [{ block: 'DeliveryRows' }] },
  {
    section: phrase('Agent'),
    places: [
      { block: 'AgentSettingsPane' },
      { block: 'WriteLikeMeStatus' },
      { block: 'TelegramAgentSettings' },
      { block: 'RealWorldSettings' },
      { block: 'PersonaSettings' },
      { block: 'ConnectedServicesRow', heading: phrase('YOUR ACCOUNTS') },
      { block: 'BrowserHelperPanel', heading: phrase('YOUR BROWSER'), folded: true },
      { block: 'McpServersSettings', heading: phrase('EXTRA TOOLS FOR THE AGENT'), folded: true },
    ],
  },
  {
    section: phrase('Appearance'),
    places: [{ block: 'SidebarSettings' }, { block: 'AppLanguageRow' }, { block: 'AppearancePane' }],
  },
  { section: phrase('Sounds'), places: [{ block: 'SoundsPane' }] },
  { section: phrase('Account'), places: [{ block: 'AccountPane' }] },
  { section: phrase('Privacy'), places: [{ block: 'PrivacyPane' }] },
  { section: phrase('Updates'), places: [{ block: 'UpdatesPane' }] },
  {
    section: phrase('Help'),
    places: [
      { block: 'SendFeedbackBlock' },
      { block: 'GuidanceRows' },
      { block: 'DataFolderRow' },
      { block: 'ChangelogRow' },
      { block: 'GrowSettings', heading: phrase('TIPS AND REMINDERS') },
    ],
  },
  { section: phrase('Advanced'), places: [{ block: 'AdvancedRows' }, { block: 'UpdateSourceFolder' }] },
] as const satisfies readonly { section: string; places: readonly BlockPlace<string>[] }[];

export type SettingsSection = (typeof SECTION_PLACES)[number]['section'];
export type SettingsBlockName = (typeof SECTION_PLACES)[number]['places'][number]['block'];
