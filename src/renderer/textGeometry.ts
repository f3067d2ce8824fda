import { type BufferGeometry, ExtrudeGeometry, ShapePath, Vector3 } from 'three';
import { loadFont, withoutMissingGlyphs } from './textFonts';

/** The depth of a text with extrusion depth 1, relative to its cap height. */
const DEPTH = 0.2;
/** In metres. */
const CAP_HEIGHT = 0.5;
const MAX_LENGTH = 500;

/** Extrudes text: capitals are `CAP_HEIGHT` high, and the origin is the middle of the baseline. */
export async function textGeometry(text: string, fontName: string, depth: number): Promise<BufferGeometry> {
  const typeface = await loadFont(fontName);
  const size = typeface.unitsPerEm / (typeface.tables.os2?.sCapHeight || typeface.unitsPerEm * 0.7);
  const outline = new ShapePath();
  const drawn = withoutMissingGlyphs(text.slice(0, MAX_LENGTH), typeface);
  for (const c of typeface.getPath(drawn, 0, 0, size).commands) {
    if (c.type === 'M') outline.moveTo(c.x, -c.y);
    else if (c.type === 'L') outline.lineTo(c.x, -c.y);
    else if (c.type === 'Q') outline.quadraticCurveTo(c.x1, -c.y1, c.x, -c.y);
    else if (c.type === 'C') outline.bezierCurveTo(c.x1, -c.y1, c.x2, -c.y2, c.x, -c.y);
  }
  const geometry = new ExtrudeGeometry(outline.toShapes(), {
    depth: Math.max(0.01, depth * DEPTH),
    curveSegments: 5,
    bevelEnabled: depth > 0,
    bevelThickness: 0.015,
    bevelSize: 0.012,
    bevelSegments: 2,
  });
  geometry.scale(CAP_HEIGHT, CAP_HEIGHT, CAP_HEIGHT).computeBoundingBox();
  const center = geometry.boundingBox?.getCenter(new Vector3()) ?? new Vector3();
  return geometry.translate(-center.x, 0, -center.z);
}
