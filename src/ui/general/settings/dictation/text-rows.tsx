// The Text section: how much a dictation is cleaned up, and how it is formatted.
import type { ComponentProps } from 'react';
import { usePlatformCapabilities } from '../../../kit/data/use-platform-capabilities.ts';
import type { SettingsAccess } from '../../../kit/data/use-settings.ts';
import { useTranslate } from '../../../kit/language/language-provider.tsx';
import { phrase } from '../../../kit/language/phrase.ts';
import { Muted } from '../../../kit/layout/page.tsx';
import { Row } from '../../../kit/layout/stack.tsx';
import { Badge } from '../../../kit/controls/chips.tsx';
import {
  ChoiceRow,
  MoreSettingsFold,
  SettingsInfoRow,
  SettingsRow,
  ToggleRow,
} from '../../../kit/settings/settings-rows.tsx';
import { STYLE_NAMES, styleAppKinds } from '../../../kit/settings/style-app-kinds.ts';

/** A switch, or the reason why this system cannot have the feature. */
function CapabilityRow({ capability, ...row }: ComponentProps<typeof ToggleRow> & { capability: string }) {
  const reason = usePlatformCapabilities().missing(capability);
  return reason ? <SettingsInfoRow title={row.title} description={reason} /> : <ToggleRow {...row} />;
}

export function TextRows({ settings, saveSettings }: SettingsAccess) {
  return (
    <>
      <ChoiceRow
        title="How much cleanup"
        description="Instant: your words appear the moment you stop. Fast: a quick tidy-up. Deep: a careful edit that takes a little longer."
        value={settings.correctionMode ?? 'fast'}
        options={[
          { value: 'instant', label: 'Instant' },
          { value: 'fast', label: 'Fast' },
          { value: 'deep', label: 'Deep' },
        ]}
        onChange={(correctionMode) => saveSettings({ correctionMode })}
      />
      <ToggleRow
        title="Polish what I say"
        description="Rewrites each dictation as if you'd typed it carefully. Never adds a fact. Off by default — or say “polish this”."
        enabled={settings.polishDictation}
        onChange={(polishDictation) => saveSettings({ polishDictation })}
      />
      <ToggleRow
        title="Quillet"
        description="Start with “code” in a code file and say what you want: clean code goes in at your cursor. In an AI chat, file names you say become the project's real files."
        enabled={settings.quillet !== false}
        onChange={(quillet) => saveSettings({ quillet })}
      />
      <MoreSettingsFold>
        <ToggleRow
          title="Smart formatting"
          description="Types filenames, paths, commands and casing requests exactly."
          enabled={settings.smartFormatting}
          onChange={(smartFormatting) => saveSettings({ smartFormatting })}
        />
        <ToggleRow
          title="Spoken keys"
          description="Say “enter”, “tab”, “new line” or “full stop” to press them."
          enabled={settings.voiceCommandsEnabled}
          onChange={(voiceCommandsEnabled) => saveSettings({ voiceCommandsEnabled })}
        />
        <ToggleRow
          title="Voice commands"
          description="Say “open WhatsApp” or “send it” and it happens, instead of being typed."
          enabled={settings.voiceActionsEnabled}
          onChange={(voiceActionsEnabled) => saveSettings({ voiceActionsEnabled })}
        />
        <CapabilityRow
          capability="focus-context"
          title={phrase('Context awareness')}
          description={phrase("Uses the app and field you're in to pick spelling, tone and format.")}
          enabled={settings.contextAwareness}
          onChange={(contextAwareness) => saveSettings({ contextAwareness })}
        />
        <CapabilityRow
          capability="right-click-fix"
          title={phrase('Fix on right-click')}
          description={phrase('Right-click selected text anywhere to get a Fix button.')}
          enabled={settings.fixOnRightClick !== false}
          onChange={(fixOnRightClick) => saveSettings({ fixOnRightClick })}
        />
        <PerAppRows settings={settings} />
      </MoreSettingsFold>
    </>
  );
}

function PerAppRows({ settings }: Pick<SettingsAccess, 'settings'>) {
  const t = useTranslate();
  const formats = Object.entries(settings.formatDefaults).map(([app, format]) => `${app}: ${format}`);
  const formatLine = formats.join(' · ') || 'No per-app formats set. Everything is written as prose.';
  return (
    <>
      <SettingsRow title="Tone by app" description="How it writes in each kind of app.">
        <Row>
          {styleAppKinds.map(({ kind, title }) => {
            const tone = settings.activeStylePreset[kind];
            return <Badge key={kind}>{tone ? `${t(title)}: ${t(STYLE_NAMES[tone])}` : t(title)}</Badge>;
          })}
        </Row>
        <Muted>
          <a href="#/styles">{t('Change these on the Style presets page')}</a>
        </Muted>
      </SettingsRow>
      <SettingsInfoRow title="Format by app" description={<bdi>{formatLine}</bdi>} />
    </>
  );
}
