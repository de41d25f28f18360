// The blocks of the Settings page. `settings/block-places.ts` gives their places.
import type { SettingsBlockViews } from '../shell/views.ts';

export const SETTINGS_BLOCKS: SettingsBlockViews = {
  AdvancedRows: async () => (await import('../general/settings/advanced/advanced-rows.tsx')).AdvancedRows,
  AppLanguageRow: async () =>
    (await import('../general/settings/appearance/app-language-row.tsx')).AppLanguageRow,
  BrowserHelperPanel: async () =>
    (await import('../general/integrations/helper/browser-helper-panel.tsx')).BrowserHelperBlock,
  ChangelogRow: async () => (await import('../general/settings/help/help-rows.tsx')).ChangelogRow,
  ConnectedServicesRow: async () =>
    (await import('../general/integrations/connected-services-row.tsx')).ConnectedServicesRow,
  DeliveryRows: async () => (await import('../general/settings/dictation/delivery-rows.tsx')).DeliveryRows,
  GrowSettings: async () => (await import('../general/grow/grow-settings.tsx')).GrowSettings,
  GuidanceRows: async () => (await import('../general/settings/help/help-rows.tsx')).GuidanceRows,
  ShortcutSheetRow: async () => (await import('../dictation/shortcuts/shortcut-sheet.tsx')).ShortcutSheetRow,
  SidebarSettings: async () => (await import('../shell/settings/sidebar-settings.tsx')).SidebarSettings,
  TextRows: async () => (await import('../general/settings/dictation/text-rows.tsx')).TextRows,
  AccountPane: async () => (await import('../general/settings/account/account-pane.tsx')).AccountPane,
  AgentSettingsPane: async () => (await import('../general/settings/agent/agent-pane.tsx')).AgentSettingsPane,
  AppearancePane: async () =>
    (await import('../general/settings/appearance/appearance-pane.tsx')).AppearancePane,
  DataFolderRow: async () => (await import('../general/settings/help/data-folder-row.tsx')).DataFolderRow,
  KeysPane: async () => (await import('../general/settings/keys/keys-pane.tsx')).KeysPane,
  McpServersSettings: async () => (await import('../agent/mcp/mcp-servers-settings.tsx')).McpServersSettings,
  PrivacyPane: async () => (await import('../general/settings/account/privacy-pane.tsx')).PrivacyPane,
  RealWorldSettings: async () => (await import('../general/settings/agent/real-world.tsx')).RealWorldSettings,
  SendFeedbackBlock: async () =>
    (await import('../general/settings/help/send-feedback.tsx')).SendFeedbackBlock,
  SoundsPane: async () => (await import('../general/settings/voice/sounds-pane.tsx')).SoundsPane,
  TelegramAgentSettings: async () =>
    (await import('../general/settings/agent/telegram-agent-settings.tsx')).TelegramAgentSettings,
  UpdateSourceFolder: async () =>
    (await import('../general/settings/updates/update-source.tsx')).UpdateSourceFolder,
  UpdatesPane: async () => (await import('../general/settings/updates/updates-pane.tsx')).UpdatesPane,
  PersonaSettings: async () => (await import('../personal/style/persona-settings.tsx')).PersonaSettings,
  WriteLikeMeStatus: async () =>
    (await import('../personal/style/write-like-me-status.tsx')).WriteLikeMeStatus,
  VoicePane: async () => (await import('../general/settings/voice/voice-pane.tsx')).VoicePane,
};
