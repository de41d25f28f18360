// What the update screens say for each state. Pure, so that every case can be tested as a row.
import { roundTo } from '../../../shared/basics/numbers.ts';
import { said, type Said, type Sayable } from '../../../shared/language/said.ts';
import type { UpdateState } from '../../../shared/updates/update-state.ts';
import { phrase } from '../../kit/language/phrase.ts';

export function megabytesLabel(bytes: number): Said {
  return said('{n} MB', { n: roundTo(bytes / 1024 / 1024, 1) });
}

export function downloadPercent(received: number, total: number): number {
  return total > 0 ? Math.min(100, Math.round((received / total) * 100)) : 0;
}

export function isDownloading({ stage }: UpdateState): boolean {
  return stage === 'downloading' || stage === 'available';
}

/** The banner's two lines. */
export function bannerLines({ stage, error }: UpdateState): { headline: string; detail: Sayable } {
  switch (stage) {
    case 'installing':
      return {
        headline: phrase('Installing {version}'),
        detail: phrase('Dorvane will close and reopen on its own. This takes a few seconds.'),
      };
    case 'failed':
      return {
        headline: phrase('The update could not be downloaded'),
        detail: error || phrase('It will try again on its own.'),
      };
    case 'ready':
      return {
        headline: phrase('Dorvane {version} is ready to install'),
        detail: phrase(
          'It installs itself the next time Dorvane starts, or while you are away. Or do it now — it takes a few seconds and reopens Dorvane by itself.',
        ),
      };
    default:
      return {
        headline: phrase('Downloading Dorvane {version}'),
        detail: phrase('Carry on working — dictation and the agent keep running while this downloads.'),
      };
  }
}

const REQUIRED_STEPS = {
  installing: {
    text: phrase('Dorvane will close and open again on its own in a few seconds.'),
    button: phrase('Updating…'),
    operation: null,
  },
  store: {
    text: phrase('Version {version} is in the Microsoft Store. Update it there, then open Dorvane again.'),
    button: phrase('Open the Microsoft Store'),
    operation: 'now',
  },
  website: {
    text: phrase('Version {version} is out. Download it from the website to keep using Dorvane.'),
    button: phrase('Download the new version'),
    operation: 'now',
  },
  ready: {
    text: phrase(
      'Version {version} is ready. It takes a few seconds, and everything stays where you left it.',
    ),
    button: phrase('Update and restart'),
    operation: 'install',
  },
  failed: {
    text: phrase("The download of version {version} didn't finish. Try again, or get it from the website."),
    button: phrase('Try again'),
    operation: 'now',
  },
  notInstalled: {
    text: phrase("Version {version} couldn't be installed. Try again, or get it from the website."),
    button: phrase('Try again'),
    operation: 'now',
  },
  downloading: {
    text: phrase("Version {version} is downloading. You can install it as soon as it's here."),
    button: phrase('Downloading…'),
    operation: null,
  },
  offered: {
    text: phrase("Version {version} is out. Dorvane works again as soon as it's installed."),
    button: phrase('Update now'),
    operation: 'now',
  },
} as const;

function requiredStepName(state: UpdateState): keyof typeof REQUIRED_STEPS {
  const { stage, via } = state;
  if (stage === 'installing') return 'installing';
  if (via === 'store' || via === 'website') return via;
  if (stage === 'ready') return 'ready';
  if (stage === 'failed') return 'failed';
  if (stage === 'idle' && state.lastFailure) return 'notInstalled';
  return isDownloading(state) ? 'downloading' : 'offered';
}

/** The text and the one button of the update-required screen. A button without an operation is disabled. */
export function requiredStep(state: UpdateState, busy: boolean) {
  const name = requiredStepName(state);
  const { button, operation } = REQUIRED_STEPS[busy && state.stage === 'ready' ? 'installing' : name];
  return { name, text: REQUIRED_STEPS[name].text, button, operation };
}
