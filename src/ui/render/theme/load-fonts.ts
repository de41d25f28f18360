// Has the faces of a look loaded before anything is measured or painted in them.
import { FONT_FACES, knownFamilies } from './font-faces.ts';
import { arabicScriptLang, type StageTheme } from './stage-theme.ts';

export interface FontReport {
  loaded: number;
  missing: string[];
  ms: number;
}

interface FontToLoad {
  /** As CSS writes it. */
  font: string;
  /** What it must be able to show. */
  text: string;
}

const SAMPLES = { arabic: 'سلام ١٢٣', latin: 'AaGg019%' } as const;
const TIMEOUT_MS = 10_000;

export function fontFacesToLoad({ fonts, lang }: Pick<StageTheme, 'fonts' | 'lang'>): FontToLoad[] {
  const isArabic = arabicScriptLang(lang);
  const families = new Set(Object.values(fonts).flatMap(({ family }) => knownFamilies(family)));
  return [...families].flatMap((family) =>
    (FONT_FACES[family] ?? [])
      .filter(({ script }) => isArabic || script === 'latin')
      .map(({ script, weight, italic }) => ({
        font: `${italic ? 'italic' : 'normal'} ${weight} 48px "${family}"`,
        text: SAMPLES[script],
      })),
  );
}

/** A face that cannot be had is reported, and the text stands in another. */
export async function loadStageFonts(
  theme: StageTheme,
  { doc = globalThis.document }: { doc?: Document } = {},
): Promise<FontReport> {
  const report: FontReport = { loaded: 0, missing: [], ms: 0 };
  const fonts = doc?.fonts;
  if (!fonts) return report;
  const started = performance.now();
  const loads = fontFacesToLoad(theme).map(async ({ font, text }) => {
    const faces = await fonts.load(font, text).catch(() => []);
    if (faces.length > 0) report.loaded++;
    else report.missing.push(font);
  });
  const late = Promise.withResolvers<void>();
  const timer = setTimeout(late.resolve, TIMEOUT_MS);
  await Promise.race([Promise.all(loads), late.promise]);
  clearTimeout(timer);
  await fonts.ready;
  const missing = [...report.missing];
  if (missing.length > 0) console.warn(`[video fonts] no face for ${missing.join('; ')}`);
  return { ...report, missing, ms: Math.round(performance.now() - started) };
}
