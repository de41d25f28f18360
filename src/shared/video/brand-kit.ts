// The user's standing choice of look and wording for generated videos.
import type { CaptionPrefs } from './captions/preferences.ts';
import type { TemplateId } from './scenes/templates.ts';
import type { Energy, PresetId, VideoMode } from './storyboard.ts';

export interface BrandKit {
  name?: string;
  preset?: PresetId;
  /** Null asks for the preset's own colour. */
  seed?: string | null;
  mode?: VideoMode;
  fonts?: { headline?: string; accent?: string };
  /** A file's path, with or without "file://", or a "data:" address. */
  logo?: string;
  cta_default?: { line?: string; handle?: string; button?: string };
  lang?: string;
  digits?: 'western' | 'eastern';
  banned_words?: string[];
  energy?: Energy;
  /** The layout to prefer for a template. */
  variants?: Partial<Record<TemplateId, string>>;
  voice?: string;
  caption?: CaptionPrefs;
}
