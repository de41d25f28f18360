// Sorts what was dictated in one breath into notes, reminders, routines and alarms.
import { parseSpoken, saysAlarm, type ThoughtKind } from '../../../../shared/notes/spoken/thought.ts';
import { parseWhen } from '../../../../shared/notes/spoken/when.ts';
import { splitWords } from '../../../../shared/text/strings.ts';
import { opensLikeTime, requestsOf, sentencesOf, splitAtBreaks } from './pieces.ts';

export interface QuickNotePiece {
  kind: ThoughtKind | 'alarm';
  text: string;
}

function classify(text: string, now: number): QuickNotePiece {
  const { kind, alarm } = parseSpoken(text, now);
  if (kind !== 'reminder' || !(alarm || saysAlarm(text))) return { kind, text };
  const time = parseWhen(text, now, { soonest: true });
  return { kind: time && time.at > now ? 'alarm' : 'reminder', text };
}

/** What was said in one part, with sentences of plain notes kept together. */
function sort(parts: readonly string[], now: number): QuickNotePiece[] {
  const pieces: QuickNotePiece[] = [];
  for (const part of parts) {
    let openNote: QuickNotePiece | undefined;
    for (const text of sentencesOf(part).flatMap(requestsOf)) {
      const last = pieces.at(-1);
      // "Remind me to stretch. Tomorrow at 9."
      if (last && last.kind !== 'note' && opensLikeTime(text) && parseWhen(text, now)) {
        pieces[pieces.length - 1] = classify(`${last.text} ${text}`, now);
        continue;
      }
      const piece = classify(text, now);
      if (piece.kind === 'note' && openNote) openNote.text += ` ${text}`;
      else pieces.push(piece);
      openNote = piece.kind === 'note' ? (openNote ?? piece) : undefined;
    }
  }
  return pieces;
}

export function splitQuickNote(text: string, now = Date.now()): QuickNotePiece[] {
  const pieces: QuickNotePiece[] = [];
  for (const piece of sort(splitAtBreaks(text), now)) {
    const last = pieces.at(-1);
    // A single word after a request, such as "thanks", is no note.
    const belongsBefore = piece.kind === 'note' && splitWords(piece.text).length < 2;
    if (belongsBefore && last && last.kind !== 'note') last.text += ` ${piece.text}`;
    else pieces.push({ ...piece });
  }
  return pieces;
}
