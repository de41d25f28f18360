// The look of captions. Colours, type and margins come from the caption theme as variables.

export const CAPTION_STYLES_ID = 'fx-cap-css';

export const CAPTION_CSS = `
.fx-cap {
  position: absolute;
  inset: 0;
  overflow: hidden;
  pointer-events: none;
}
.fx-cap-line {
  position: absolute;
  left: var(--cap-safe-left);
  right: var(--cap-safe-right);
  text-align: center;
}
.fx-cap-line[data-pos='bottom'] { bottom: var(--cap-safe-bottom); }
.fx-cap-line[data-pos='top'] { top: var(--cap-safe-top); }
.fx-cap-line[data-pos='center'] { top: 50%; }
.fx-cap-text {
  display: inline-block;
  max-width: 100%;
  box-sizing: border-box;
  padding: var(--cap-pad-y) var(--cap-pad-x);
  border-radius: var(--cap-radius);
  color: var(--cap-text);
  font-family: var(--cap-font);
  font-weight: var(--cap-weight);
  font-size: var(--cap-size);
  line-height: var(--cap-lh);
  letter-spacing: var(--cap-track);
  text-transform: var(--cap-case);
  font-variant-numeric: tabular-nums;
  text-wrap: balance;
  overflow-wrap: anywhere;
  unicode-bidi: isolate;
  box-decoration-break: clone;
  -webkit-box-decoration-break: clone;
}
.fx-cap[data-style='plate'] .fx-cap-text { background: var(--cap-plate); }
.fx-cap[data-style='glossy'] .fx-cap-text {
  background: linear-gradient(
    var(--cap-gloss-hi) 0%,
    var(--cap-gloss-mid) 48%,
    var(--cap-gloss-low) 52%,
    var(--cap-gloss-deep) 100%
  );
  box-shadow:
    inset 0 -0.12em 0 rgb(0 0 0 / 18%),
    inset 0 0.06em 0 rgb(255 255 255 / 35%);
}
.fx-cap[data-style='stroke'] .fx-cap-text,
.fx-cap[data-style='karaoke'] .fx-cap-text {
  padding-inline: 0;
  paint-order: stroke fill;
  -webkit-text-stroke: var(--cap-stroke-w) var(--cap-stroke);
  /* On a white shirt the outline alone is thin. */
  text-shadow: 0 0 0.25em rgb(0 0 0 / 75%);
}
.fx-cap-w {
  display: inline-block;
  position: relative;
  white-space: pre;
}
.fx-cap-w i {
  position: relative;
  font-style: normal;
}
.fx-cap-chip {
  position: absolute;
  inset: 0.04em -0.14em 0.02em;
  border-radius: 0.2em;
  background: var(--cap-active-bg);
  outline: none;
}
.fx-cap[data-style='karaoke'] .fx-cap-w.on i {
  color: var(--cap-active-text);
  -webkit-text-stroke: 0;
  text-shadow: none;
}
`;
