// The order in which the settings are listed, for the agent and where a name could mean several: by what people do with
// them, and not by where they are stored. A new setting needs no place here, and comes last.
const ORDER = [
  'dictation.cleanup dictation.polish dictation.smartFormatting dictation.spokenKeys dictation.voiceCommands',
  'dictation.fixOnRightClick dictation.languages offline.model',
  'agent.voice agent.voiceSpeed agent.voiceVolume agent.voiceDetail',
  'keys.pushToTalk keys.agentAlt keys.agent keys.command keys.screen keys.fix keys.followUp keys.clipboard',
  'keys.handsFree keys.meetingNote keys.note keys.song keys.read keys.language keys.ctrlHold keys.agentKeyMode',
  'keys.modifierShortcuts keys.holdLetter keys.holdLetterKey keys.agentHoldLetter keys.agentHoldLetterKey',
  'wake.word wake.sensitivity',
  'delivery.method delivery.pressEnter delivery.target delivery.keepOnClipboard delivery.dorvaneClipboard',
  'agent.askFirst agent.mode agent.security agent.notifications agent.terminal agent.background agent.away',
  'agent.manner agent.length agent.desktop',
  'app.language bar.showAlways agent.showAlways bar.theme bar.size agent.size bar.position',
  'startup.background',
  'sounds.on sounds.volume sounds.quietMachine sounds.howQuiet reminders.sound',
  'meetings.autoDetect notifications.watch',
].flatMap((area) => area.split(' '));

export function inListingOrder<Entry extends { id: string }>(entries: readonly Entry[]): Entry[] {
  const placeOf = ({ id }: Entry) => (ORDER.includes(id) ? ORDER.indexOf(id) : ORDER.length);
  return entries.toSorted((one, other) => placeOf(one) - placeOf(other));
}
