// What works on this computer at this moment. Whatever promises something, or says that it is not possible, asks here.
import { createContext, type ReactNode, use, useState } from 'react';
import type { ProviderKind, ProviderState, ProviderTrouble } from '../../../shared/account/model-settings.ts';
import { isLoopbackHost } from '../../../shared/mcp/loopback.ts';
import type { Sayable } from '../../../shared/language/said.ts';
import type { ProvisionStatus } from '../../../shared/transcription/provision-status.ts';
import type { Settings } from '../../../shared/settings/settings.ts';
import { offeredServices } from '../../../shared/connections/view.ts';
import { dorvane } from '../bridge.ts';
import { useBridgeData } from './use-bridge-data.ts';
import { useLocalSetUp } from './use-local-set-up.ts';
import { usePlatformCapabilities } from './use-platform-capabilities.ts';
import { useSettings } from './use-settings.ts';
import { useTakesSpoken } from './use-takes-spoken.ts';

interface Model {
  works: boolean;
  /** The provider in use, when there is something wrong with it. */
  trouble: { kind: ProviderTrouble; address: string } | null;
}

interface WhatWorks {
  /** Why no keys reach Dorvane, or null where they do. */
  noKeys: Sayable | null;
  isSignedIn: boolean;
  /** The system lets the program hear nothing. */
  isMicrophoneBlocked: boolean;
  /** `lacks` is what dictation waits for: any model, or leave to use the provider that is set. */
  speech: Model & { lacks: 'model' | 'leave' | null };
  /** The speech provider itself. Only it writes down meetings and videos. */
  recordings: Pick<Model, 'trouble'> & { isSet: boolean };
  language: Model & { isSet: boolean };
  hasBrowser: boolean;
  /** Google can be connected, or is. */
  hasGoogle: boolean;
  /** There is a service that can be connected, or is. A folder of notes is none. */
  hasServices: boolean;
  /** How far the offline recogniser and the voice have come. */
  download: ProvisionStatus | undefined;
}

/** Until it is known, nothing is called missing. */
const ALL: WhatWorks = {
  noKeys: null,
  isSignedIn: true,
  isMicrophoneBlocked: false,
  speech: { works: true, lacks: null, trouble: null },
  recordings: { isSet: true, trouble: null },
  language: { works: true, isSet: true, trouble: null },
  hasBrowser: true,
  hasGoogle: true,
  hasServices: true,
  download: undefined,
};

/** How soon a provider that failed is asked again. */
const TROUBLE_LASTS_MS = 10_000;
/** How soon one on this computer is asked again: it ends without a word, and asking it costs nothing. */
const LOCAL_LASTS_MS = 30_000;

function askedAgainAfter(states: readonly (ProviderState | null)[]): number | undefined {
  if (states.some((state) => state?.trouble)) return TROUBLE_LASTS_MS;
  const isLocal = (state: ProviderState | null) =>
    isLoopbackHost(URL.parse(state?.address ?? '')?.hostname ?? '');
  return states.some(isLocal) ? LOCAL_LASTS_MS : undefined;
}

const WhatWorksContext = createContext(ALL);

export function useWhatWorks() {
  const now = use(WhatWorksContext);
  const { noKeys, isSignedIn, isMicrophoneBlocked, speech, language, hasBrowser } = now;
  return {
    ...now,
    dictates: isSignedIn && !isMicrophoneBlocked && speech.works,
    /** Without a display, the browser is all that the agent can work in. */
    agentWorks: isSignedIn && language.works && (hasBrowser || noKeys === null),
  };
}

/** Whether a command that a page names is carried out when it is said. */
export function useCanSay(): boolean {
  const { dictates, noKeys } = useWhatWorks();
  const { voiceActionsEnabled } = useSettings().settings;
  return dictates && noKeys === null && voiceActionsEnabled;
}

/** Whether the agent takes a task that is said to it by its key. */
export function useCanTellAgent(): boolean {
  const { dictates, noKeys } = useWhatWorks();
  const { agentHotkey, agentOffWithoutHelper } = useSettings().settings;
  const takesSpoken = useTakesSpoken(agentOffWithoutHelper);
  return dictates && noKeys === null && agentHotkey !== '' && takesSpoken;
}

/** What would write down what is said. A small window may ask as well. */
export function useSpeechModel(transcription: Settings['transcription'] | undefined) {
  const setUp = useLocalSetUp();
  const offline = useBridgeData(() => dorvane.local.status(), {
    reloadOn: dorvane.local.onProvision,
    onFocus: true,
  }).data;
  const needsProvider = setUp !== undefined && offline?.downloaded.length === 0;
  const lacksSpeech: 'model' | 'leave' | null = !setUp?.speech
    ? 'model'
    : transcription === 'local'
      ? 'leave'
      : null;
  return { setUp, needsProvider, lacks: needsProvider ? lacksSpeech : null };
}

function troubleOf(state: ProviderState | null | undefined): Model['trouble'] {
  return state?.trouble ? { kind: state.trouble, address: state.address } : null;
}

interface ProviderProps {
  isSignedIn: boolean;
  children: ReactNode;
}

/** Stands around all pages of the main window. It starts the offline set-up and follows it. */
export function WhatWorksProvider({ isSignedIn, children }: ProviderProps) {
  const { settings } = useSettings();
  const { missing } = usePlatformCapabilities();
  const download = useBridgeData(() => dorvane.local.startProvisioning(), {
    follow: dorvane.local.onProvision,
  }).data;
  // Asked again on focus: the user changes the setting elsewhere and comes back.
  const microphone = useBridgeData(() => dorvane.platform.micAccess(), { onFocus: true }).data;
  const [everyMs, setEveryMs] = useState<number>();
  const states = useBridgeData<Record<ProviderKind, ProviderState | null>>(
    async () => {
      const now = await dorvane.models.states();
      setEveryMs(askedAgainAfter(Object.values(now)));
      return now;
    },
    // A warning comes and goes by itself.
    { onFocus: true, reloadOn: dorvane.models.onChanged, everyMs },
  ).data;
  const { setUp, lacks, needsProvider } = useSpeechModel(settings.transcription);
  const browser = useBridgeData(async () => (await dorvane.browser.status()).connected, {
    follow: dorvane.browser.onStatus,
    onFocus: true,
  }).data;
  const integrations = useBridgeData(() => dorvane.integrations.status(), {
    reloadOn: dorvane.integrations.onChanged,
  }).data;

  const keepsVoiceHere = settings.transcription === 'local';
  const providerTrouble = troubleOf(states?.speech);
  const speechTrouble = keepsVoiceHere ? null : providerTrouble;
  const languageTrouble = troubleOf(states?.language);
  const hasLanguage = setUp?.language !== false;
  const now: WhatWorks = {
    noKeys: missing('shortcuts'),
    isSignedIn,
    isMicrophoneBlocked: microphone === 'denied' || microphone === 'restricted',
    speech: {
      works: lacks === null && !(needsProvider && speechTrouble),
      lacks,
      trouble: speechTrouble,
    },
    recordings: { isSet: setUp?.speech !== false, trouble: providerTrouble },
    language: { works: hasLanguage && !languageTrouble, isSet: hasLanguage, trouble: languageTrouble },
    hasBrowser: browser !== false,
    hasGoogle: integrations?.google.available !== false,
    hasServices: !integrations || offeredServices(integrations).length > 0,
    download,
  };
  return <WhatWorksContext value={now}>{children}</WhatWorksContext>;
}
