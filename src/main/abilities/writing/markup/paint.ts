// Draws marks over a picture. The function runs in a page, where none of this module exists: it may use nothing but
// its arguments.
import type { SKRSContext2D } from '@napi-rs/canvas';
import type { MarkShape } from './marks.ts';

export function paint(canvas: SKRSContext2D, shapes: readonly MarkShape[]): void {
  function label(text: string, x: number, y: number, size: number, color: string): void {
    const isRtl = /[\u0590-\u08FF]/.test(text);
    canvas.font = `bold ${size}px "Segoe UI", Tahoma, Arial, sans-serif`;
    canvas.textBaseline = 'top';
    canvas.direction = isRtl ? 'rtl' : 'ltr';
    canvas.textAlign = isRtl ? 'right' : 'left';
    const pad = Math.round(size * 0.3);
    const width = canvas.measureText(text).width;
    const card = [isRtl ? x - width - pad : x - pad, y - pad, width + 2 * pad, size + 2 * pad] as const;
    canvas.fillStyle = 'rgba(255, 255, 255, 0.92)';
    canvas.fillRect(...card);
    canvas.strokeStyle = color;
    canvas.lineWidth = Math.max(2, Math.round(size / 12));
    canvas.strokeRect(...card);
    // These would not be read on white.
    canvas.fillStyle = color === '#FFFFFF' || color === '#FDD835' ? '#111111' : color;
    canvas.fillText(text, x, y);
  }

  function arrow({ x, y, x2 = x, y2 = y, stroke }: MarkShape): void {
    const head = stroke * 4.5;
    const angle = Math.atan2(y2 - y, x2 - x);
    const back = (turn: number, length: number) =>
      [x2 - length * Math.cos(angle + turn), y2 - length * Math.sin(angle + turn)] as const;
    canvas.beginPath();
    canvas.moveTo(x, y);
    canvas.lineTo(...back(0, head * 0.8));
    canvas.stroke();
    canvas.beginPath();
    canvas.moveTo(x2, y2);
    canvas.lineTo(...back(Math.PI / 7, head));
    canvas.lineTo(...back(-Math.PI / 7, head));
    canvas.closePath();
    canvas.fill();
  }

  function draw(shape: MarkShape): void {
    const { kind, x, y, w, h } = shape;
    if (kind === 'arrow') arrow(shape);
    else if (kind === 'box') canvas.strokeRect(x, y, w, h);
    else if (kind === 'circle') {
      canvas.beginPath();
      canvas.ellipse(x + w / 2, y + h / 2, w / 2, h / 2, 0, 0, 2 * Math.PI);
      canvas.stroke();
    } else if (kind === 'highlight') {
      canvas.globalAlpha = 0.45;
      canvas.globalCompositeOperation = 'multiply';
      canvas.fillRect(x, y, w, h);
      canvas.globalAlpha = 1;
      canvas.globalCompositeOperation = 'source-over';
    } else if (kind === 'redact') {
      // Whole pixels, so that nothing shows through at the edges.
      const [left, top] = [Math.floor(x), Math.floor(y)];
      canvas.fillRect(left, top, Math.ceil(x + w) - left, Math.ceil(y + h) - top);
    }
  }

  for (const shape of shapes) {
    const { kind, x, y, h, color, stroke, text, size = 16 } = shape;
    canvas.save();
    canvas.lineWidth = stroke;
    canvas.strokeStyle = color;
    canvas.fillStyle = color;
    canvas.lineCap = 'round';
    canvas.lineJoin = 'round';
    draw(shape);
    if (text && kind === 'arrow') label(text, x, y + 2 * stroke, size, color);
    else if (text && kind === 'text') label(text, x, y, size, color);
    else if (text && kind !== 'redact') {
      const above = y - 1.8 * size;
      label(text, x, above > 0 ? above : y + h + size / 2, size, color);
    }
    canvas.restore();
  }
}
