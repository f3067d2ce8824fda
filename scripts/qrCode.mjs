import { toQR } from 'toqr';

const QUIET_ZONE = 2;
const BLOCKS = [' ', '▀', '▄', '█'];

/** Renders a QR code for a terminal, two rows of modules per line, black on white in any colour scheme. */
export function qrCode(text) {
  const modules = toQR(text);
  const size = Math.sqrt(modules.length);
  const at = (x, y) => (x >= 0 && x < size && y >= 0 && y < size ? modules[y * size + x] : 0);
  const lines = [];
  for (let y = -QUIET_ZONE; y < size + QUIET_ZONE; y += 2) {
    let line = '';
    for (let x = -QUIET_ZONE; x < size + QUIET_ZONE; x++) line += BLOCKS[at(x, y) + 2 * at(x, y + 1)];
    lines.push(`\x1b[30;107m${line}\x1b[0m`);
  }
  return lines.join('\n');
}
