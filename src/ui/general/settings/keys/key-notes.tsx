// Warnings for computers on which the global keys are limited.
import { clashesWithIme } from '../../../../shared/hotkeys/input-methods.ts';
import type { MachineFacts } from '../../../../shared/machine/facts.ts';
import { dorvane } from '../../../kit/bridge.ts';
import { useBridgeData } from '../../../kit/data/use-bridge-data.ts';
import { useTranslate } from '../../../kit/language/language-provider.tsx';
import { Notice } from '../../../kit/status/states.tsx';
import { PlainRow } from '../pane-parts.tsx';

export function WaylandNote({ machine }: { machine: MachineFacts | undefined }) {
  const t = useTranslate();
  const sentences = [
    t(
      "Wayland doesn't let apps listen to the keyboard, so Dorvane's keys only work while an X11 app is in front.",
    ),
    t(
      'Say “Hey Dorvane” to start the agent from anywhere, or pick the X11 session on your sign-in screen to have every key.',
    ),
    t(
      machine?.tools.ydotool
        ? 'Your dictations are pasted through ydotool, so they reach every app.'
        : 'Install ydotool so your dictations reach every app. Until then they go into X11 apps and stay on the clipboard, ready to paste.',
    ),
  ];
  return (
    <PlainRow>
      <Notice title={t("You're on Wayland")}>{sentences.join(' ')}</Notice>
    </PlainRow>
  );
}

export function InputMethodNote({ hotkey }: { hotkey: string }) {
  const t = useTranslate();
  const languages = useBridgeData(() => dorvane.platform.imeLanguages()).data ?? [];
  if (languages.length === 0 || !clashesWithIme(hotkey)) return null;
  return (
    <PlainRow>
      <Notice title={t('Ctrl+Space also switches your input method')}>
        {t(
          'This computer has a Chinese, Japanese or Korean keyboard, where Ctrl+Space can change the input language too. If that gets in the way, hold Ctrl on its own to dictate, or turn on Modifier shortcuts and use Ctrl+Shift.',
        )}
      </Notice>
    </PlainRow>
  );
}
