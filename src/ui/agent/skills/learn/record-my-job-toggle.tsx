// On Home: starts and stops a session in which the user shows a job, where the system lets one be recorded.
import { Circle, Square } from 'lucide-react';
import { useState } from 'react';
import { SECOND_MS } from '../../../../shared/basics/time.ts';
import { dorvane } from '../../../kit/bridge.ts';
import { Button } from '../../../kit/controls/button.tsx';
import { useBridgeData } from '../../../kit/data/use-bridge-data.ts';
import { usePlatformCapabilities } from '../../../kit/data/use-platform-capabilities.ts';
import { useTranslate } from '../../../kit/language/language-provider.tsx';

const POLL_MS = 3 * SECOND_MS;

export function RecordMyJobToggle() {
  const t = useTranslate();
  const { data: running = false, set } = useBridgeData(async () => (await dorvane.learn.state()).running, {
    everyMs: POLL_MS,
  });
  const [busy, setBusy] = useState(false);
  const [message, setMessage] = useState('');
  const { os } = usePlatformCapabilities();

  async function change() {
    setMessage('');
    setBusy(true);
    const answer = await (running ? dorvane.learn.stop() : dorvane.learn.start()).catch(() => null);
    if (answer?.ok) set(!running);
    else if (answer) setMessage(answer.message ?? '');
    setBusy(false);
  }

  if (os !== 'win32') return null;
  return (
    <>
      <Button
        variant={running ? 'accent' : 'secondary'}
        icon={running ? Square : Circle}
        aria-pressed={running}
        disabled={busy}
        onClick={() => void change()}
      >
        {t(running ? 'Stop recording my job' : 'Record my job')}
      </Button>
      {message && <span role="status">{t(message)}</span>}
    </>
  );
}
