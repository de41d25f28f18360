// Tells whether the agent's chord reaches the program at all. Only its title is translated.
import { useState } from 'react';
import { normaliseHotkey } from '../../../../shared/hotkeys/chord.ts';
import { dorvane } from '../../../kit/bridge.ts';
import { Button } from '../../../kit/controls/button.tsx';
import { useAction } from '../../../kit/data/use-action.ts';
import { SettingsRow } from '../../../kit/settings/settings-rows.tsx';

const AT_REST = 'If pressing it does nothing, check here before changing anything else.';

function verdictOn(chord: string | null, expected: string): string {
  if (!chord) return 'Nothing arrived. Another app is probably taking that key first.';
  if (normaliseHotkey(chord) === normaliseHotkey(expected)) return `Got it — ${chord} reaches Dorvane.`;
  return `That was ${chord}, not ${expected}. Either press the right one, or set ${chord} as the shortcut.`;
}

export function ShortcutTest({ expected }: { expected: string }) {
  const [result, setResult] = useState('');
  const wanted = expected || 'your shortcut';
  const test = useAction(async () => {
    setResult('');
    setResult(verdictOn(await dorvane.shortcuts.capture(), wanted));
  });
  return (
    <SettingsRow
      title="Does the shortcut reach us?"
      description={<bdi role="status">{test.busy ? `Press ${wanted} now…` : result || AT_REST}</bdi>}
      control={
        <Button size="sm" disabled={test.busy} onClick={() => test.run()}>
          <bdi>{test.busy ? 'Listening…' : 'Test it'}</bdi>
        </Button>
      }
    />
  );
}
