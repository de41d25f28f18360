// Keeps account of all that was said, and checks at the end of the day what became of it.
import { chunkSessionExists } from '../../src/main/speech/cleanup/pieces/sessions.ts';
import { readData } from '../../src/main/core/store/data/data-file.ts';
import { takeDraft } from '../../src/main/dictation/pending/drafts.ts';
import type { Figure } from '../measure.ts';
import type { ScriptedDesktop } from './desktop.ts';
import type { PlannedDictation } from './plan.ts';
import { markOf } from './sentences.ts';

const PROBLEMS = {
  lost: 'dictations with words lost',
  doubled: 'dictations doubled, or delivered though discarded',
  stuck: 'stuck states',
  leaked: 'dictations still held in memory',
  run: 'runs that did not end as they should',
  errand: 'notes, meetings, questions and readings that did not end as they should',
  unhandled: 'unhandled rejections and exceptions',
};

type ProblemKind = keyof typeof PROBLEMS;

interface Spoken extends PlannedDictation {
  /** The sentences that reached the main process. A page that crashes takes the rest with it. */
  handedIn: number[];
  sessionId: string;
}

/** How often one sentence is found in each place. */
interface Trace {
  pasted: number;
  copied: number;
  /** In the history, from its own release. */
  stored: number;
  /** In the history, after it was kept. */
  recovered: number;
}

function countIn(texts: readonly string[]): (sentence: number) => number {
  const all = texts.join('\n').toLowerCase().replaceAll(',', '');
  return (sentence) => all.split(markOf(sentence)).length - 1;
}

function tracer({ pasted, copied }: ScriptedDesktop): (sentence: number) => Trace {
  const history = (wanted: string | undefined) =>
    countIn(
      readData().transcripts.flatMap(({ tag, correctedText }) => (tag === wanted ? correctedText : [])),
    );
  const [inField, onClipboard] = [countIn(pasted), countIn(copied)];
  const [stored, recovered] = [history(undefined), history('recovered')];
  return (sentence) => ({
    pasted: inField(sentence),
    copied: onClipboard(sentence),
    stored: stored(sentence),
    recovered: recovered(sentence),
  });
}

function verdictOn(
  { fault }: Spoken,
  traces: Trace[],
): 'delivered' | 'kept' | 'discarded' | 'lost' | 'doubled' {
  if (fault === 'discarded') {
    return traces.some((trace) => Object.values(trace).some(Boolean)) ? 'doubled' : 'discarded';
  }
  if (traces.some(({ pasted, stored, recovered }) => Math.max(pasted, stored, recovered) > 1))
    return 'doubled';
  const arrived = ({ stored, pasted }: Trace) => stored === 1 && pasted === 1;
  // When only a part arrived, the whole is recovered later: to the history and the clipboard, never to the field.
  if (traces.every(arrived)) return traces.some(({ recovered }) => recovered) ? 'doubled' : 'delivered';
  const cameBack = ({ stored, pasted, recovered, copied }: Trace) => recovered && copied && pasted >= stored;
  return traces.every(cameBack) ? 'kept' : 'lost';
}

export class Ledger {
  readonly problems: { kind: ProblemKind; text: string }[] = [];
  readonly #spoken: Spoken[] = [];
  readonly #endings = { delivered: 0, kept: 0, discarded: 0 };

  note(kind: ProblemKind, subject: string, detail: string): void {
    this.problems.push({ kind, text: `${subject}: ${detail}` });
  }

  spoke(dictation: PlannedDictation, handedIn: number[], sessionId: string): void {
    this.#spoken.push({ ...dictation, handedIn, sessionId });
  }

  /** Once nothing is under way or kept any more. */
  audit(desktop: ScriptedDesktop): void {
    const traceOf = tracer(desktop);
    for (const spoken of this.#spoken) {
      const { number, fault, handedIn, sessionId } = spoken;
      const subject = `dictation ${number} (${fault})`;
      const traces = handedIn.map(traceOf);
      const verdict = verdictOn(spoken, traces);
      if (verdict === 'lost' || verdict === 'doubled') this.note(verdict, subject, JSON.stringify(traces));
      else this.#endings[verdict]++;
      if (chunkSessionExists(sessionId) || takeDraft(sessionId)) this.note('leaked', subject, sessionId);
    }
  }

  figures(): Figure[] {
    const { delivered, kept, discarded } = this.#endings;
    return [
      { name: 'dictations delivered', value: delivered, unit: '' },
      { name: 'dictations kept, then recovered', value: kept, unit: '' },
      { name: 'dictations discarded by the user', value: discarded, unit: '' },
      ...Object.entries(PROBLEMS).map(([counted, name]) => ({
        name,
        value: this.problems.filter(({ kind }) => kind === counted).length,
        unit: '',
        goal: 0,
      })),
    ];
  }
}
