// An SVG text as an image that a canvas can draw.

/** Rejects when it cannot be decoded. */
export async function svgToImage(svg: string): Promise<HTMLImageElement> {
  const image = new Image();
  image.src = `data:image/svg+xml;charset=utf-8,${encodeURIComponent(svg)}`;
  await image.decode();
  return image;
}
