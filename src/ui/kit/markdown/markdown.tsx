// Draws Markdown as elements. Its text never becomes markup, and only web and mail addresses become links.
import { createElement, Fragment, useMemo, type ReactNode } from 'react';
import { wordsDirection } from '../../../shared/language/direction.ts';
import { linkify } from '../../../shared/markdown/answer.ts';
import { highlightCss } from '../../../shared/markdown/highlight.ts';
import type { InlineRun, MarkdownBlock } from '../../../shared/markdown/nodes.ts';
import { pictureWords } from '../../../shared/markdown/links.ts';
import { parseMarkdown } from '../../../shared/markdown/parse.ts';
import { blockText, textDirection } from '../../../shared/markdown/plain-text.ts';
import { ExternalLink } from '../controls/button.tsx';
import { ReadableNumbers } from '../language/readable-numbers.tsx';
import { classNames } from '../styles/class-names.ts';
import './markdown.css';

/** A page's own way of drawing some pieces. `key` names the piece's place, the same on every drawing. */
interface Renderers {
  renderText?: (text: string, key: string) => ReactNode;
  renderCode?: (code: string, language: string, key: string) => ReactNode;
}

/** An answer's headings lie under the page's own. */
const HEADING_OFFSET = 2;
const DEEPEST_HEADING = 4;

function keyed<Item>(items: readonly Item[], prefix: string, render: (item: Item, key: string) => ReactNode) {
  return items.map((item, index) => <Fragment key={index}>{render(item, `${prefix}.${index}`)}</Fragment>);
}

function MarkdownLink({ href, children }: { href: string; children: ReactNode }) {
  return (
    <ExternalLink className="md-link" href={href} title={href}>
      {children}
    </ExternalLink>
  );
}

/** A plain text, in which web addresses can be opened. */
export function LinkedText({ text }: { text: string }) {
  return keyed(linkify(text), '', (run) =>
    run.href ? <MarkdownLink href={run.href}>{run.text}</MarkdownLink> : <ReadableNumbers text={run.text} />,
  );
}

function renderInline(
  runs: readonly InlineRun[],
  prefix: string,
  renderText?: Renderers['renderText'],
  inLink = false,
): ReactNode {
  return keyed(runs, prefix, (run, key) => {
    switch (run.t) {
      case 'text':
        if (renderText) return renderText(run.v, key);
        return inLink ? run.v : <LinkedText text={run.v} />;
      case 'br':
        return <br />;
      case 'code':
        return (
          <code className="md-code" dir="ltr">
            {run.v}
          </code>
        );
      case 'image':
        return renderInline([pictureWords(run)], key, renderText, inLink);
      case 'link':
        return <MarkdownLink href={run.href}>{renderInline(run.c, key, renderText, true)}</MarkdownLink>;
      case 'mark':
        return (
          <mark className="md-mark" style={{ background: highlightCss(run.color) }}>
            {renderInline(run.c, key, renderText, inLink)}
          </mark>
        );
      default:
        return createElement(run.t, null, renderInline(run.c, key, renderText, inLink));
    }
  });
}

function renderBlock(block: MarkdownBlock, key: string, renderers: Renderers): ReactNode {
  const { renderText, renderCode } = renderers;
  const inline = (runs: InlineRun[], runsKey = key) => renderInline(runs, runsKey, renderText);
  switch (block.type) {
    case 'p':
      return (
        <p className="md-p" dir={wordsDirection(blockText(block))}>
          {inline(block.c)}
        </p>
      );
    case 'h': {
      const level = Math.min(block.level, DEEPEST_HEADING);
      const attributes = { className: `md-h md-h${level}`, dir: wordsDirection(blockText(block)) };
      return createElement(`h${level + HEADING_OFFSET}`, attributes, inline(block.c));
    }
    case 'list': {
      const dir = textDirection(blockText(block));
      const items = keyed(block.items, key, (item, itemKey) => (
        <li className="md-li">{renderItem(item, itemKey, renderers)}</li>
      ));
      if (!block.ordered)
        return (
          <ul className="md-list md-ul" dir={dir}>
            {items}
          </ul>
        );
      return (
        <ol className="md-list md-ol" dir={dir} start={block.start}>
          {items}
        </ol>
      );
    }
    case 'quote':
      // "auto" would find no letters here: it passes over the paragraphs, which have a direction of their own.
      return (
        <blockquote className="md-quote" dir={textDirection(blockText(block))}>
          {renderBlocks(block.blocks, key, renderers)}
        </blockquote>
      );
    case 'code':
      if (renderCode) return renderCode(block.text, block.lang, key);
      return (
        <pre className="md-pre" dir="ltr">
          <code>{block.text}</code>
        </pre>
      );
    case 'hr':
      return <hr className="md-hr" />;
    case 'table':
      return (
        <div className="md-table-wrap" dir={textDirection(blockText(block))}>
          <table className="md-table">
            <thead>
              <tr>
                {keyed(block.head, `${key}.head`, (cell, cellKey) => (
                  <th>{inline(cell, cellKey)}</th>
                ))}
              </tr>
            </thead>
            <tbody>
              {keyed(block.rows, key, (row, rowKey) => (
                <tr>
                  {keyed(row, rowKey, (cell, cellKey) => (
                    <td>{inline(cell, cellKey)}</td>
                  ))}
                </tr>
              ))}
            </tbody>
          </table>
        </div>
      );
  }
}

function renderBlocks(blocks: readonly MarkdownBlock[], prefix: string, renderers: Renderers): ReactNode {
  return keyed(blocks, prefix, (block, key) => renderBlock(block, key, renderers));
}

/** A paragraph that is alone in its item needs none around it. */
function renderItem(blocks: readonly MarkdownBlock[], key: string, renderers: Renderers): ReactNode {
  const [first] = blocks;
  if (blocks.length === 1 && first?.type === 'p') return renderInline(first.c, key, renderers.renderText);
  return renderBlocks(blocks, key, renderers);
}

interface MarkdownProps extends Renderers {
  text: string | null | undefined;
  className?: string;
}

export function Markdown({ text, className, ...renderers }: MarkdownProps) {
  const blocks = useMemo(() => parseMarkdown(text), [text]);
  return (
    <div className={classNames('md', className)} dir={textDirection(text)}>
      {renderBlocks(blocks, 'md', renderers)}
    </div>
  );
}
