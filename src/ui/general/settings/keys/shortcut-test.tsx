// Tells whether the agent's chord reaches the program at all.
import { useState } from 'react';
import { normaliseHotkey } from '../../../../shared/hotkeys/chord.ts';
import { said, type Said } from '../../../../shared/language/said.ts';
import { dorvane } from '../../../kit/bridge.ts';
import { Button } from '../../../kit/controls/button.tsx';
import { useAction } from '../../../kit/data/use-action.ts';
import { keyComboLabel } from '../../../kit/keys/key-names.ts';
import { useTranslate } from '../../../kit/language/language-provider.tsx';
import { phrase } from '../../../kit/language/phrase.ts';
import { SettingsRow } from '../../../kit/settings/settings-rows.tsx';

const AT_REST = phrase('If pressing it does nothing, check here before changing anything else.');

/** `wanted` is how the texts call the expected one. */
function verdictOn(captured: string | null, expected: string, wanted: string): Said {
  if (!captured) return said('Nothing arrived. Another app is probably taking that key first.');
  const chord = keyComboLabel(captured);
  if (normaliseHotkey(captured) === normaliseHotkey(expected))
    return said('Got it — {chord} reaches Dorvane.', { chord });
  return said(
    'That was {chord}, not {expected}. Either press the right one, or set {chord} as the shortcut.',
    { chord, expected: wanted },
  );
}

export function ShortcutTest({ expected }: { expected: string }) {
  const t = useTranslate();
  const [result, setResult] = useState<Said>();
  const wanted = keyComboLabel(expected);
  const test = useAction(async () => {
    setResult(undefined);
    setResult(verdictOn(await dorvane.shortcuts.capture(), expected, wanted));
  });
  return (
    <SettingsRow
      title="Does the shortcut reach us?"
      description={
        <span role="status">
          {test.busy ? t('Press {chord} now…', { chord: wanted }) : t(result ?? AT_REST)}
        </span>
      }
      control={
        <Button size="sm" disabled={test.busy} onClick={() => test.run()}>
          {test.busy ? t('Listening…') : t('Test it')}
        </Button>
      }
    />
  );
}
