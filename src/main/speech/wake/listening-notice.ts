// Said when the microphone opens for the wake word by itself, with the way to turn that off.
import { platform } from '../../../platform/current.ts';
import { type Settings, uiLanguageOf } from '../../../shared/settings/settings.ts';
import { logger } from '../../core/log/logger.ts';
import { showMainWindow } from '../../core/windows/main-window.ts';
import { onWakeWordStopped } from './service.ts';

const TEXTS = {
  en: {
    title: 'The microphone waits for “Hey Dorvane”',
    body: 'You can call the agent by it now. Click here if you want to turn that off.',
  },
  ar: {
    title: 'الميكروفون ينتظر عبارة «Hey Dorvane»',
    body: 'صار بإمكانك مناداة الوكيل بها. اضغط هنا إن أردت إيقاف ذلك.',
  },
};

export function tellOfListening(settings: Settings): void {
  try {
    const takeBack = platform().notifications.show({
      ...TEXTS[uiLanguageOf(settings)],
      staysUntilAnswered: true,
      onClick: () => showMainWindow('/settings/keys'),
    });
    const unsubscribe = onWakeWordStopped(() => {
      unsubscribe();
      takeBack();
    });
  } catch (error) {
    logger('wake').warn('could not say that the microphone is open:', error);
  }
}
