// An answer as it is read: Markdown, with its sources as chips in place of their keys.
import {
  Bell,
  Bot,
  Brain,
  CalendarDays,
  Check,
  Copy,
  FileText,
  ListChecks,
  type LucideIcon,
  Mail,
  MessageCircle,
  Mic,
  NotebookPen,
  Users,
} from 'lucide-react';
import { Fragment, type ReactNode, useMemo, useState } from 'react';
import { answerPlainText, citationPattern } from '../../../../shared/ask/citation-marks.ts';
import type { AskCitation, CitationKind } from '../../../../shared/ask/records.ts';
import type { AskService } from '../../../../shared/ask/services.ts';
import { Button, ExternalLink } from '../../../kit/controls/button.tsx';
import { COPIED_MS, copyText } from '../../../kit/controls/copy-button.tsx';
import { usePassingFlag } from '../../../kit/data/use-timers.ts';
import { useTranslate } from '../../../kit/language/language-provider.tsx';
import { ReadableNumbers } from '../../../kit/language/readable-numbers.tsx';
import { OneLine } from '../../../kit/language/one-line.tsx';
import { Markdown } from '../../../kit/markdown/markdown.tsx';
import { classNames } from '../../../kit/styles/class-names.ts';
import styles from './answer-text.module.css';
import { answerDatePattern } from './date-pattern.ts';

const KIND_ICONS: Record<CitationKind, LucideIcon> = {
  segment: Users,
  note: NotebookPen,
  memory: Brain,
  dictation: Mic,
  session: Bot,
  reminder: Bell,
  commitment: ListChecks,
  document: FileText,
  source: FileText,
};
const SERVICE_ICONS: Partial<Record<AskService, LucideIcon>> = {
  gmail: Mail,
  calendar: CalendarDays,
  slack: MessageCircle,
};

/** Those whose source the page itself can show. */
const inPlaceCitationKinds: readonly CitationKind[] = [
  'note',
  'memory',
  'dictation',
  'session',
  'reminder',
  'document',
  'commitment',
];

type OnCitation = (citation: AskCitation) => void;

function CitationIcon({ citation: { kind, service } }: { citation: AskCitation }) {
  const Icon = (service && SERVICE_ICONS[service]) ?? KIND_ICONS[kind];
  return <Icon size={12} aria-hidden />;
}

/** A moment of a meeting is told by its title and time; its date is left out. */
function sourceLabel({ kind, label }: AskCitation): string {
  const parts = label.split(' · ');
  return kind === 'segment' && parts.length >= 3 ? parts.toSpliced(-2, 1).join(' · ') : label;
}

interface CitationHandlers {
  /** Opens a moment of a meeting. */
  onCite?: OnCitation;
  /** Shows any other source. */
  onSource?: OnCitation;
}

function CitationChip({ citation, onCite, onSource }: CitationHandlers & { citation: AskCitation }) {
  const t = useTranslate();
  const { kind, label, quote, meetingId, url } = citation;
  const content = (
    <>
      <CitationIcon citation={citation} />
      <OneLine text={sourceLabel(citation)} />
    </>
  );
  const look = {
    className: styles.chip,
    title: quote ? `${label}\n${t('“{words}”', { words: quote })}` : label,
  };
  const open = kind === 'segment' ? meetingId && onCite : inPlaceCitationKinds.includes(kind) && onSource;
  if (open)
    return (
      <button type="button" {...look} onClick={() => open(citation)}>
        {content}
      </button>
    );
  if (kind === 'source' && url)
    return (
      <ExternalLink href={url} {...look}>
        {content}
      </ExternalLink>
    );
  return <span {...look}>{content}</span>;
}

function highlightDates(text: string): ReactNode {
  return text.split(answerDatePattern).map((piece, index) =>
    index % 2 === 1 ? (
      <bdi key={index} className={styles.date}>
        {piece}
      </bdi>
    ) : (
      <ReadableNumbers key={index} text={piece} />
    ),
  );
}

function AnswerCodeBlock({ code, lang }: { code: string; lang: string }) {
  const t = useTranslate();
  const [copied, setCopied] = usePassingFlag(COPIED_MS);
  return (
    <div className={styles.code} dir="ltr">
      <div>
        <span>{lang}</span>
        <Button
          size="sm"
          variant="ghost"
          icon={copied ? Check : Copy}
          onClick={() => void copyText(code).then((done) => done && setCopied(true))}
        >
          {t(copied ? 'Copied' : 'Copy code')}
        </Button>
      </div>
      <pre>
        <code>{code}</code>
      </pre>
    </div>
  );
}

interface AnswerTextProps extends CitationHandlers {
  text: string;
  citations?: readonly AskCitation[];
  className?: string;
  /** Dates stand out, and code can be copied. */
  rich?: boolean;
  /** How many sources are shown before the user asks for all. */
  chipLimit?: number;
}

/** The distinct keys that a text cites, in their order. */
function citedKeys(text: string): string[] {
  return [...new Set(Array.from(text.matchAll(citationPattern), ([, key = '']) => key))];
}

export function AnswerText(props: AnswerTextProps) {
  const { text, citations = [], onCite, onSource, className, rich, chipLimit = Infinity } = props;
  const t = useTranslate();
  const [showsAll, setShowsAll] = useState(false);
  const byKey = useMemo(() => new Map(citations.map((citation) => [citation.key, citation])), [citations]);
  const cited = citedKeys(text).filter((key) => byKey.has(key));
  const shown = new Set(showsAll ? cited : cited.slice(0, chipLimit));
  const hidden = cited.length - shown.size;

  const drawPlain = (piece: string) => (rich ? highlightDates(piece) : <ReadableNumbers text={piece} />);
  /** A mark without a source, or with a hidden one, leaves nothing behind. */
  function drawText(run: string, key: string): ReactNode {
    const pieces = run.split(citationPattern).map((piece, index) => {
      if (index % 2 === 0) return <Fragment key={index}>{drawPlain(piece)}</Fragment>;
      const citation = shown.has(piece) ? byKey.get(piece) : undefined;
      return citation && <CitationChip key={index} {...{ citation, onCite, onSource }} />;
    });
    return <Fragment key={key}>{pieces}</Fragment>;
  }

  return (
    <div className={classNames(styles.answer, className)}>
      <Markdown
        text={text}
        renderText={drawText}
        renderCode={rich ? (code, lang, key) => <AnswerCodeBlock key={key} {...{ code, lang }} /> : undefined}
      />
      {hidden > 0 && (
        <button
          type="button"
          className={styles.more}
          aria-label={t('Show all sources')}
          title={t('Show all sources')}
          onClick={() => setShowsAll(true)}
        >
          +{hidden}
        </button>
      )}
    </div>
  );
}

/** The summary of a Wrap. */
export function RichSummaryText(props: Pick<AnswerTextProps, 'text' | 'citations' | 'onCite'>) {
  return <AnswerText className="rich" {...props} />;
}

export function CopyAnswerButton({ text }: { text: string }) {
  const t = useTranslate();
  const [copied, setCopied] = usePassingFlag(COPIED_MS);
  return (
    <>
      <Button
        size="sm"
        variant="ghost"
        icon={copied ? Check : Copy}
        title={t(copied ? 'Copied' : 'Copy the answer')}
        onClick={() => void copyText(answerPlainText(text)).then((done) => done && setCopied(true))}
      >
        {t(copied ? 'Copied' : 'Copy')}
      </Button>
      <span role="status" className="visually-hidden">
        {copied && t('Copied')}
      </span>
    </>
  );
}
