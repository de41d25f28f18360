// The review items in the forms in which the user takes them along.
import { GROUP_LABELS, MEMORY_GROUPS, SOURCE_LABELS } from '../../../../shared/memory/items.ts';
import { confirmedItems, itemsByGroup, listImports, listItems } from './store.ts';

/** As an object. The confirmed items, or all of them. */
export function exportItems(all = false): object {
  const items = all ? listItems() : confirmedItems();
  return {
    exported_at: new Date().toISOString(),
    items: items.map((item) => ({
      id: item.id,
      group: item.group,
      text: item.text,
      source: item.source,
      status: item.status,
      confidence: item.confidence,
      sensitive_category: item.sensitiveCategory,
      created_at: item.createdAt,
      confirmed_at: item.confirmedAt,
      evidence: item.evidence,
    })),
    imports: listImports(),
  };
}

export function exportJson(all?: boolean): string {
  return JSON.stringify(exportItems(all), null, 2);
}

export function exportMarkdown(): string {
  const groups = itemsByGroup('confirmed');
  const lines = MEMORY_GROUPS.filter((group) => groups[group].length > 0).flatMap((group) => [
    `## ${GROUP_LABELS[group]}`,
    '',
    ...groups[group].map(({ text, source }) => `- ${text} _(${SOURCE_LABELS[source]})_`),
    '',
  ]);
  const body = lines.length > 0 ? lines : ['_Nothing saved yet._', ''];
  return ['# What Dorvane knows about me', '', ...body].join('\n');
}
