// The privacy page's account of what leaves the computer, one kind of data a row.

export interface PrivacyFacts {
  signedIn: boolean;
  agreed: boolean;
  datasetOptIn: boolean;
  transcription: string;
  online: boolean;
  /** Other than Telegram. */
  connectedServices: number;
  telegramLinked: boolean;
  /** An assistant outside the program may ask for what is the user's. */
  assistants: boolean;
  /** The server answers while this computer is off. */
  awayAnswers: boolean;
  songLookups: boolean;
  improvement: boolean;
  /** A language model is set, or the service brings one. */
  language: boolean;
  /** A Dorvane service stands behind this copy. */
  hosted: boolean;
}

export interface SendCategory {
  id: string;
  label: string;
  detail: string;
  when: 'default' | 'use' | 'optin' | 'never';
  /** Whether this kind of data is being sent now. */
  active: boolean;
}

type Row = Omit<SendCategory, 'active'> & {
  isOn(facts: PrivacyFacts): boolean;
  /** It goes to a Dorvane service, and where there is none it stays here. */
  toService?: true;
};

const agreed = (facts: PrivacyFacts) => facts.signedIn && facts.agreed;
const reachesModel = (facts: PrivacyFacts) => agreed(facts) && facts.language;

const CATEGORIES: readonly Row[] = [
  {
    id: 'voice',
    label: 'Your voice, to be turned into text',
    detail: 'Recordings go to the speech provider, unless you keep your voice on this computer.',
    when: 'default',
    isOn: (facts) => agreed(facts) && facts.transcription !== 'local',
  },
  {
    id: 'cleanup',
    label: 'Dictated text, to be cleaned up',
    detail: 'The words, and what helps to spell them, go to the language model.',
    when: 'default',
    isOn: reachesModel,
  },
  {
    id: 'agent',
    label: 'What you ask the agent',
    detail:
      'Your request goes to the language model, with the pages, files and screenshots that the agent reads for it.',
    when: 'use',
    isOn: reachesModel,
  },
  {
    id: 'research',
    label: 'What the agent looks up',
    detail:
      'Its questions go to Google or DuckDuckGo in your browser. It may also look up there how a task of yours is done, before it starts. The sounds and music that it looks for go to Openverse.',
    when: 'use',
    isOn: reachesModel,
  },
  {
    id: 'shown-job',
    label: 'A job that you show it',
    detail:
      'After “Learn my job”, the items that you leave ticked go to the language model, screenshots among them.',
    when: 'use',
    isOn: reachesModel,
  },
  {
    id: 'skills',
    label: 'Skills that you add',
    detail:
      'They are sent for review, to be added for everyone. Where no online service is set up, they stay on this computer.',
    when: 'use',
    toService: true,
    isOn: agreed,
  },
  {
    id: 'usage',
    label: 'Usage counts and errors',
    detail:
      'Which features ran and how they ended. Where no online service is set up, they stay on this computer.',
    when: 'default',
    toService: true,
    isOn: agreed,
  },
  {
    id: 'improvement',
    label: 'Anonymous improvement data',
    detail:
      'Counts and timings without your words. Where no online service is set up, they stay on this computer.',
    when: 'default',
    toService: true,
    isOn: (facts) => agreed(facts) && facts.improvement,
  },
  {
    id: 'dataset',
    label: 'Recordings and corrections for the speech dataset',
    detail: 'Samples of your voice with the text you corrected, to improve recognition.',
    when: 'optin',
    toService: true,
    isOn: (facts) => agreed(facts) && facts.datasetOptIn,
  },
  {
    id: 'services',
    label: 'Requests to services you connected',
    detail: 'What the agent reads from or writes to each of them.',
    when: 'optin',
    isOn: (facts) => facts.signedIn && facts.connectedServices > 0,
  },
  {
    id: 'telegram',
    label: 'Telegram messages',
    detail: 'What you send the agent from Telegram, and its replies.',
    when: 'optin',
    isOn: (facts) => facts.signedIn && facts.telegramLinked,
  },
  {
    id: 'assistants',
    label: 'What outside assistants look up',
    detail:
      'An assistant that you gave access, such as Claude, gets the pieces of your dictations, notes and memory that it searches for, and passes them to its own model.',
    when: 'optin',
    isOn: (facts) => facts.signedIn && facts.assistants,
  },
  {
    id: 'away',
    label: 'What your bot may know while this computer is off',
    detail:
      'A copy of your confirmed memory, but nothing sensitive, of your notes and of your recent Ask chats stays on your Dorvane server until you switch this off.',
    when: 'optin',
    isOn: (facts) => facts.signedIn && facts.awayAnswers,
  },
  {
    id: 'songs',
    label: 'Song look-ups',
    detail:
      'When you ask what is playing, a fingerprint of the sound goes to Shazam, or Shazam listens on its web site. A few words of the song may be searched on the web.',
    when: 'use',
    isOn: (facts) => facts.songLookups,
  },
  {
    id: 'wake-word',
    label: 'Listening for the wake word',
    detail: 'It is recognised on this computer, and nothing is sent until you have said it.',
    when: 'never',
    isOn: () => false,
  },
  {
    id: 'wallet',
    label: 'Passwords and cards in your wallet',
    detail: 'They stay encrypted on this computer. No model sees them.',
    when: 'never',
    isOn: () => false,
  },
];

export function sendCategories(facts: PrivacyFacts): SendCategory[] {
  return CATEGORIES.map(({ isOn, toService, ...row }) => {
    if (toService && !facts.hosted) return { ...row, when: 'never', active: false };
    return { ...row, active: facts.online && isOn(facts) };
  });
}
