// The blocks of the Settings page: one row for each that is built. `settings/block-places.ts` gives their places.
import type { ViewLoader } from '../../kit/layout/deferred.tsx';
import type { PageProps } from '../page-props.ts';
import type { SettingsBlockName } from '../settings/block-places.ts';

export const SETTINGS_BLOCKS: Partial<Record<SettingsBlockName, ViewLoader<PageProps>>> = {
  AdvancedRows: async () => (await import('../../settings/advanced/advanced-rows.tsx')).AdvancedRows,
  AppLanguageRow: async () => (await import('../../settings/appearance/app-language-row.tsx')).AppLanguageRow,
  BrowserHelperPanel: async () =>
    (await import('../../integrations/browser-helper-panel.tsx')).BrowserHelperBlock,
  ChangelogRow: async () => (await import('../../settings/help/help-rows.tsx')).ChangelogRow,
  DeliveryRows: async () => (await import('../../settings/dictation/delivery-rows.tsx')).DeliveryRows,
  GrowSettings: async () => (await import('../../grow/grow-settings.tsx')).GrowSettings,
  GuidanceRows: async () => (await import('../../settings/help/help-rows.tsx')).GuidanceRows,
  ShortcutSheetRow: async () => (await import('../../shortcuts/shortcut-sheet.tsx')).ShortcutSheetRow,
  SidebarSettings: async () => (await import('../settings/sidebar-settings.tsx')).SidebarSettings,
  TextRows: async () => (await import('../../settings/dictation/text-rows.tsx')).TextRows,
  AccountPane: async () => (await import('../../settings/account/account-pane.tsx')).AccountPane,
  AgentSettingsPane: async () => (await import('../../settings/agent/agent-pane.tsx')).AgentSettingsPane,
  AppearancePane: async () => (await import('../../settings/appearance/appearance-pane.tsx')).AppearancePane,
  DataFolderRow: async () => (await import('../../settings/help/data-folder-row.tsx')).DataFolderRow,
  KeysPane: async () => (await import('../../settings/keys/keys-pane.tsx')).KeysPane,
  PrivacyPane: async () => (await import('../../settings/account/privacy-pane.tsx')).PrivacyPane,
  RealWorldSettings: async () => (await import('../../settings/agent/real-world.tsx')).RealWorldSettings,
  SendFeedbackBlock: async () => (await import('../../settings/help/send-feedback.tsx')).SendFeedbackBlock,
  SoundsPane: async () => (await import('../../settings/voice/sounds-pane.tsx')).SoundsPane,
  UpdateSourceFolder: async () =>
    (await import('../../settings/updates/update-source.tsx')).UpdateSourceFolder,
  UpdatesPane: async () => (await import('../../settings/updates/updates-pane.tsx')).UpdatesPane,
  VoicePane: async () => (await import('../../settings/voice/voice-pane.tsx')).VoicePane,
};
