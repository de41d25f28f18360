// Settings > Agent: how it works, talks and thinks, and what it does with songs.
import { choice, toggle } from '../setting.ts';

export const AGENT_RECORDS = {
  agentNotify: toggle({
    starts: true,
    label: 'Notifications when a job finishes',
    detail:
      'For scheduled tasks, long jobs and coding jobs, which end while you do something else. Each says what came of it.',
    pane: 'agent',
    agent: {
      id: 'agent.notifications',
      // "Watch notifications" is another setting.
      names: String.raw`(?<!\bwatch\b.*)notifications?(?!.*\bwatch\b)`,
    },
  }),
  /** Whether what the agent starts in a terminal can be seen. */
  agentShowTerminal: toggle({
    starts: false,
    label: 'Show me the terminal',
    detail:
      'Coding agents, builds and installs run in a window you can watch. Off (the default), they run out of sight and are still logged.',
    pane: 'agent',
    agent: {
      id: 'agent.terminal',
      names: 'show (?:me )?the terminal|terminal windows?|visible terminal',
    },
  }),
  agentBackground: toggle({
    starts: true,
    label: "Work in the background (don't take over my screen)",
    detail:
      'Browser work happens in a tab behind yours, and files, Office, mail and connected apps are used directly. Several tasks can run at once while you keep typing.',
    pane: 'agent',
    agent: {
      id: 'agent.background',
      names: 'work(?:ing)? in the background|background work|tak(?:e|ing) over my screen',
    },
  }),
  agentScreenWhenAway: toggle({
    starts: false,
    label: "Use the screen only when I'm away",
    detail:
      'Instead of asking, a step that needs your screen waits until you have not touched the mouse or keyboard for a minute. A locked screen does not count: nothing can be pressed while it is locked.',
    pane: 'agent',
    agent: { id: 'agent.away', names: 'when im away|when i step away' },
  }),
  /** Which of a service's plans, or of several ways to do a task, is taken. */
  agentPlanSelection: choice({
    starts: 'ask',
    options: [
      { value: 'ask', label: 'Ask each time' },
      { value: 'auto', label: 'Choose automatically' },
    ],
    label: 'Plan selection',
    detail: 'When a task needs a plan, Dorvane picks the one that fits, or asks you each time.',
    pane: 'agent',
  }),
  agentManner: choice({
    starts: 'plain',
    options: [
      {
        value: 'warm',
        label: 'Warm',
        also: 'friendly, friendlier',
        detail: 'Friendly and encouraging, like a colleague who is pleased it worked.',
      },
      {
        value: 'plain',
        label: 'Plain',
        also: 'neutral, normal',
        detail: 'Neutral and factual. It tells you what happened.',
      },
      {
        value: 'brisk',
        label: 'Brisk',
        also: 'terse, short, curt',
        detail: 'Curt. No greeting, no sign-off, no restating the question.',
      },
    ],
    label: 'How it talks to you',
    detail: 'Tone only — it never softens a failure.',
    pane: 'agent',
    agent: { id: 'agent.manner', names: 'manner|tone|warm|warmer|brisk|how the agent talks to (?:me|you)' },
  }),
  agentLength: choice({
    starts: 'full',
    options: [
      { value: 'full', label: 'The whole account', also: 'full, long, longer, everything' },
      { value: 'short', label: 'A sentence or two', also: 'short, shorter, brief' },
    ],
    label: 'How much it writes',
    detail: 'Separate from how much it reads out.',
    pane: 'agent',
    agent: {
      id: 'agent.length',
      names: 'answers? (?:length|shorter|longer)|(?:shorter|longer) answers|how long the agents answers are',
    },
  }),
  agentThinking: choice({
    starts: 'smart',
    options: [
      {
        value: 'off',
        label: 'Off',
        detail: 'Fastest and cheapest. It answers by reflex on every turn. Best if your tasks are short.',
      },
      {
        value: 'smart',
        label: 'Smart',
        detail:
          'It thinks only when the answer depends on it: planning a job with several steps, after something fails, when a page is not what it expected, and before anything it has to ask you about.',
      },
      {
        value: 'always',
        label: 'Always',
        detail:
          'It thinks before every turn. Slower and dearer on simple tasks — reasoning is billed like writing.',
      },
    ],
    label: 'How hard it thinks',
    detail: 'The agent only. Dictation and Fix never think first.',
    pane: 'agent',
  }),
  /** This desktop, or a virtual desktop of the agent's own. */
  agentDesktop: choice({
    starts: 'here',
    options: [
      { value: 'here', label: 'This desktop', also: 'mine, same' },
      { value: 'own', label: 'Its own desktop', also: 'its own, separate' },
    ],
    label: 'Which desktop the agent uses',
    detail: "Its own desktop keeps the agent's windows out of yours, then puts you back when it finishes.",
    pane: 'agent',
    needs: 'virtual-desktops',
    agent: { id: 'agent.desktop', names: 'which desktop|its own desktop|virtual desktop' },
  }),
  backgroundWorker: toggle({
    starts: true,
    label: 'Keep jobs running in the background',
    detail: "Starts at login with no window, so a waiting job can wake while you're elsewhere.",
    pane: 'agent',
    agent: { id: 'startup.background', names: 'in the background|background jobs?' },
  }),
  watchNotifications: toggle({
    starts: false,
    label: 'Watch Windows notifications',
    detail:
      'Lets a job wake on a message or email notification. The one that wakes it goes to the language model, and the others stay on this computer.',
    pane: 'agent',
    needs: 'notification-listener',
    tells: 'notificationWatch',
    agent: {
      id: 'notifications.watch',
      names: 'watch (?:windows )?notifications',
      guard: {
        loosens: (after) => after === true,
        allows: 'let Dorvane read the notifications of your other apps',
      },
    },
  }),
  songAutoPlay: toggle({
    starts: true,
    label: 'Play it after naming it',
    detail:
      'After "This is…", put the song on and pause the video it was playing under. Say "don\'t play it" to skip once.',
    pane: 'agent',
  }),
  songWebLookup: toggle({
    starts: true,
    label: 'Look songs up in your browser',
    detail:
      "A fingerprint of the sound goes to Shazam. When that gives nothing, Shazam's web site is asked, and the song's words are searched, in a background browser tab that closes itself. That site listens through the microphone, so the song has to be audible.",
    pane: 'agent',
  }),
};
