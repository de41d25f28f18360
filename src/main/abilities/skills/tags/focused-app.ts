// The tags of the program in front, by the whole name of its process.

const process = (tag: string, names: string) => [tag, new RegExp(`^(?:${names})$`, 'i')] as const;

export const APP_TAGS: readonly (readonly [tag: string, process: RegExp])[] = [
  process('vscode', 'code'),
  process('cursor', 'cursor'),
  process('windsurf', 'windsurf'),
  process('browser', 'chrome|msedge|brave|firefox'),
  process('excel', 'excel'),
  process('documents', 'winword'),
  process('mail', 'outlook'),
  process('slack', 'slack'),
  // Its process has had several endings.
  ['whatsapp', /^whatsapp/i],
  process('messenger', 'messenger'),
  process('media', 'spotify'),
  process('photoshop', 'photoshop'),
  process('figma', 'figma'),
  process('terminal', 'windowsterminal|wt|powershell|pwsh|cmd'),
  process('msexcel', 'excel'),
  process('msword', 'winword'),
  process('powerpoint', 'powerpnt'),
  process('illustrator', 'illustrator'),
  process('indesign', 'indesign'),
  process('premiere', 'adobe premiere pro'),
  process('after-effects', 'afterfx'),
  process('acrobat', 'acrobat|acrord32'),
  process('lightroom', 'lightroom'),
  process('audition', 'adobe audition'),
  process('autocad', 'acad|acadlt'),
  process('blender', 'blender|blender-launcher'),
  process('notion', 'notion'),
  process('capcut', 'capcut'),
  process('davinci', 'resolve'),
  process('obs', 'obs|obs64|obs32'),
  process('dorvane', 'dorvane'),
];

export function tagsOfApp(name: string): string[] {
  const trimmed = name.trim();
  return trimmed ? APP_TAGS.filter(([, process]) => process.test(trimmed)).map(([tag]) => tag) : [];
}
