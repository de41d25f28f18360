// What a meeting window shows that is nobody's name, in lower case.
import type { MeetPlatform } from '../../../../shared/meetings/view.ts';

function phrases(list: string): ReadonlySet<string> {
  return new Set(list.split(',').map((phrase) => phrase.trim()));
}

export const COMMON_UI = phrases(`
  you, host, co-host, cohost, guest, organiser, organizer, participants, participant, people, contacts, everyone,
  others, in this call, in this meeting, meeting details,
  connecting, connecting…, connecting..., reconnecting, joining, joined, waiting, waiting for others, lobby,
  waiting room, you left the meeting, you have left the meeting, returning to home screen, your meeting is safe,
  call ended, meeting ended, rejoin, return to home screen,
  mute, unmute, mute all, unmute all, remove, pin, unpin, pin to screen, keep on screen, more options, more, options,
  add people, add others, invite, invite others, search, close, close window, minimise, minimize, maximise, maximize,
  back, leave, leave call, leave meeting, end call, end meeting, hang up,
  present, present now, presenting, stop presenting, share screen, screen share, stop sharing, raise hand, lower hand,
  reactions, turn on, turn off, turn on microphone, turn off microphone, turn on camera, turn off camera, camera,
  microphone, settings, record, recording, stop recording, record a loom, record loom,
  captions, turn on captions, turn off captions, closed captions, closed_caption, closed_caption_off,
  closed_caption_on,
  chat, chat with everyone, open chat, messages, messages from the host, no chat messages yet, send a message,
  message everyone, send, activities, whiteboard, apps, breakout rooms, polls, q&a,
  very bad, bad, poor, okay, ok, good, very good, excellent, how was the call quality, rate this call, give feedback,
  feedback, submit, cancel, dismiss, not now, skip, done, next, back to call,
  dorvane, take notes, not this time, never for this app, pin to taskbar`);

export const PER_PLATFORM: Readonly<Record<MeetPlatform, ReadonlySet<string>>> = {
  google_meet: phrases(`
    meeting details, joining information, copy joining info, call controls, your meeting is safe, no one else is here,
    others might join soon, switch here, use companion mode, host controls, host tools, visual effects,
    apply visual effects, gemini, take notes with gemini, ask about this call, people, information, activities`),
  zoom: phrases(`
    zoom, zoom meeting, zoom workplace, participants, manage participants, invite, security, polls, reactions, apps,
    notes, unmute me, raise hand, lower hand, rename, ask to start video, waiting room, admit, admit all, claim host,
    end meeting for all, leave meeting, mute me, start video, stop video, share screen, record to this computer`),
  teams: phrases(`
    microsoft teams, teams, people, chat, rooms, breakout rooms, more actions, show participants, hide participants,
    raise, react, view, together mode, gallery, large gallery, focus, call health, device settings, meeting options,
    meeting info, copilot, attendees, presenters, in the meeting, invited, waiting in lobby`),
  unknown: new Set(),
};

/** A window that was found by mistake may be the desktop's own. */
export const SHELL_ITEMS = phrases(`
  recycle bin, this pc, my computer, control panel, network, new folder, new shortcut, desktop, documents, downloads,
  pictures, music, videos, program manager, folderview, start, start menu, taskbar, search, task view, file explorer,
  quick access, onedrive, libraries, user files, home`);

export const VERB_WORDS = phrases(`
  is, are, was, were, has, have, had, will, would, can, could, should, may, might, do, does, did, left, joined, ended,
  started, say, says, said, want, wants, need, needs, click, press, tap, open, close, turn, switch, go, see, show,
  hide, add, remove, lets, let's, you're, we're, it's, there's`);
