// The words by which a request about Dorvane is known. Each table is compiled on first use.
import { lazy } from '../../../../shared/basics/lazy.ts';
import { either, openingWords, wholeText, wholeWords } from '../../../../shared/text/phrases.ts';
import { joined } from '../catalogue/names.ts';

const DORVANES = "dorvane'?s?";
const WHOSE = `(?:my|your|the|${DORVANES})`;
const SHORTCUTS = 'voice (?:shortcuts?|commands?)';
const PUSH_TO_TALK = joined('push', 'to', 'talk');
const CAPS_LOCK = joined('caps', 'lock');
const WAKE_WORD = joined('wake', 'word');

/** Any of the verbs, then at most `gap` characters, then the rest. */
function within(verbs: string, gap: string, rest: string): RegExp {
  return new RegExp(String.raw`\b${either(verbs)}\b.${gap}\b${either(rest)}\b`, 'i');
}

export const requestPatterns = lazy(() => ({
  leadIn: new RegExp(
    `^(?:${either('hey|okay|ok|so|um+|uh+|please|pls|dorvane')}[,.!]?\\s+)*` +
      `(?:${either('can you|could you|would you|will you')}\\s+(?:please\\s+)?)?`,
    'i',
  ),
  leadOut: new RegExp(`(?:,?\\s+${either('please|thanks|thank you|for me|now')}\\b)+[.!]?$`, 'i'),

  undo: wholeText(
    `(?:undo(?: (?:that|it|this|the change|the last (?:change|one)|what you (?:just )?(?:did|changed)))?|${[
      '(?:switch|change|put|set) it back',
      'revert(?: (?:that|it))?',
      'go back to (?:how|what) it was',
    ].join('|')})[.!]?`,
  ),
  accountWhole: wholeText('(?:sign|log) (?:me )?out(?: of dorvane)?[.!]?'),
  accountWithin: wholeWords(
    '(?:sign|log) (?:me )?out of dorvane',
    'delete (?:my )?dorvane account',
    'export (?:all )?(?:of )?my (?:dorvane )?data',
  ),

  /** "From now on you need not ask me before you send a mail", but not "don't ask me before you send this". */
  howMuchItAsks: new RegExp(
    `^(?:${either('from now on|in (?:the )?future|always|please|you')}[,\\s]+)*` +
      `(?:${either("(?:do not|don['’]?t)(?: (?:have|need) to)?|need not|needn['’]?t|no need to|can stop|stop|never|always")}\\s+)?` +
      String.raw`ask(?:ing)? me (?:\w+ ){0,3}(?:before (?:you|\w+ing)|less|so often|every time|each time)\b(?!.*\b(?:this|it|that|them)\b)`,
    'i',
  ),

  asksHow: openingWords(
    'how (?:do|can|would|should) i|how to|where (?:do i|is|are|can i)',
    "(?:what'?s the|what is the) (?:keyboard )?(?:shortcut|hotkey|key) (?:for|to)",
    'what (?:key|shortcut) (?:do i|does)|(?:can|does|what can|what does) dorvane|can (?:you|i)',
    'is there a way to|help me (?:with|understand)',
  ),
  helpSubject: wholeWords(
    String.raw`dorvane(?: clipboard)?|dictat\w*|snippets?|dictionary|the agent|agent (?:mode|key)|${CAPS_LOCK}`,
    `${WAKE_WORD}|hey dorvane|meeting notes?|read aloud|${PUSH_TO_TALK}`,
    `${joined('follow', 'up')} (?:key|shortcut)|fix (?:the )?selection|${SHORTCUTS}`,
  ),
  outward: wholeWords(
    'send|e-?mail|reply|message|post|publish|tweet|share|buy|pay|order|book|invite',
    'slack|whatsapp|gmail|notion|calendar',
  ),

  opens: openingWords('open|show me|show|go to|take me to|bring up|pull up'),
  ownPages: wholeWords(`${DORVANES}|voice shortcuts|snippets|dictionary|integrations|style presets`),
}));

/** Requests about the lists that the user keeps in Dorvane. */
export const listPatterns = lazy(() => ({
  listWord:
    /dictionary|vocabulary|word\s+list|custom\s+words|voice|snippet|text\s+(?:shortcut|expansion)|memor|forget/i,
  changesDictionary: within(
    'add|put|teach|save|remove|delete|take|drop|forget',
    '{1,60}',
    `(?:to|from|into|in|out of|off) (?:${WHOSE} )?(?:dictionary|vocabulary|word list|custom words)`,
  ),
  showsDictionary: within(
    "show|list|(?:what'?s|what is|what are)(?: in)?",
    '{0,20}',
    `${WHOSE} (?:dictionary|vocabulary)`,
  ),
  commands: within(
    'add|create|make|new|build|set up|edit|change|update|delete|remove|show|list|turn on|turn off|disable|enable',
    '{0,40}',
    SHORTCUTS,
  ),
  snippets: new RegExp(
    `${
      within(
        'add|create|make|new|edit|change|rename|update|delete|remove|show|list',
        '{0,40}',
        '(?:snippets?|text shortcuts?|text expansions?)',
      ).source
    }(?!\\s+of\\s+code\\b)`,
    'i',
  ),
  code: wholeWords('code'),
  forgets: within('forget|remove|delete|erase|drop', '{1,80}', `from (?:(?:my|your|${DORVANES}) )?memory`),
  remembers: within('add|save|put', '{1,80}', `(?:to|into|in) (?:my|your|${DORVANES}) memory`),
  forgetsThat: /^forget\s+(?:that|about)(?:\s+\S+){3}/i,
}));

export const settingPatterns = lazy(() => ({
  addressed: new RegExp(
    `${
      within(
        'your|yourself',
        '*',
        String.raw`settings?|preferences|voice|talk\w*|speak\w*|mute|shortcuts?|hotkeys?|languages?|sounds|beeps?`,
      ).source
    }|\\b${either(
      "mute yourself|work silently|don'?t (?:talk|speak) (?:out loud|aloud)",
    )}\\b|\\b${either('(?:stop|quit) talking(?: (?:out loud|aloud))?')}$`,
    'i',
  ),
  quality: new RegExp(
    `${
      within(
        'dictation',
        '{0,40}',
        'faster|slower|quicker|instant|more accurate|more careful|deeper|cleaner|polish(?:ed)?|languages?|mode|cleanup|sounds?',
      ).source
    }|\\b${either('(?:faster|slower|quicker|instant|deep|careful) (?:dictation|cleanup)')}\\b`,
    'i',
  ),
  appLanguage: wholeWords(
    'switch (?:the app|dorvane|the interface) (?:to|into)',
    '(?:app|interface) (?:in|to) (?:arabic|english)',
  ),

  switches: new RegExp(
    `^(?:${either('(?:turn|switch) (?:on|off)|enable|disable')}\\s+(.+)|${either('turn|switch')}\\s+(.+)\\s+(?:on|off))$`,
    'i',
  ),
  /** "Stop keeping deleted notes": a setting can be called by what it does. */
  startsOrStops: /^(?:start|stop)\s+(\w+)ing\b(.*)$/i,

  changeVerb: wholeWords(
    'turn|switch|set|change|make|use|enable|disable|stop|start|put|move|mute|unmute|increase|decrease',
    'raise|lower|speed up|slow down|bind|rebind|map|assign|pin|show|hide|keep|let',
  ),
  programNoun: new RegExp(
    String.raw`\b(?:${either(
      `${DORVANES}|${PUSH_TO_TALK}|${WAKE_WORD}|hold(?:ing)? ctrl|ctrl hold`,
      `agent (?:key|card|voice|shortcut|hotkey)|${CAPS_LOCK} (?:key|shortcut)|voice shortcuts?`,
      "(?:dictation|dorvane|floating) bar|the bar'?s? (?:colou?rs?|theme|size|position|placement)|(?:show|hide) the bar",
      'dictation (?:mode|cleanup|languages?|sounds?|speed|settings?|key|shortcut|hotkey|quality|accuracy)',
      'offline (?:model|dictation|version|mode)|app language|cleanup (?:mode|level)',
    )}\b|snippets?\b(?!\s+of\s+code\b))`,
    'i',
  ),
  /** "The beeps in dictation", but not "the sounds in my video" */
  sounds: wholeWords('(?:the|dictation) (?:sounds|beeps|chimes|tones)(?! (?:in|of|from) (?!dictation))'),
  startsOrAsks: wholeWords(
    'asks? (?:me )?(?:first|before)',
    'start (?:dorvane )?(?:at|on|with) (?:login|startup|windows)|launch at login',
  ),
}));
