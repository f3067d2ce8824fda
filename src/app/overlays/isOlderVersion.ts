const VERSION = /^v?(\d+)\.(\d+)\.(\d+)(?:-([\da-z.-]+))?(?:\+[\da-z.-]+)?$/i;

function parseVersion(version: string): { numbers: number[]; label: string[] } {
  const [, major, minor, patch, label] = VERSION.exec(version.trim()) ?? [];
  if (patch === undefined) throw new TypeError(`Invalid Version: ${version}`);
  return { numbers: [Number(major), Number(minor), Number(patch)], label: label?.split('.') ?? [] };
}

/** Numeric identifiers sort before names, and a longer label after its prefix. */
function compareLabels(a: readonly string[], b: readonly string[]): number {
  for (let position = 0; position < a.length && position < b.length; position++) {
    const [left, right] = [a[position] as string, b[position] as string];
    if (left === right) continue;
    const [isLeftNumber, isRightNumber] = [/^\d+$/.test(left), /^\d+$/.test(right)];
    if (isLeftNumber && isRightNumber) return Number(left) - Number(right);
    if (isLeftNumber !== isRightNumber) return isLeftNumber ? -1 : 1;
    return left < right ? -1 : 1;
  }
  return a.length - b.length;
}

/** Compares by semantic version precedence. Throws for an invalid version. */
export function isOlderVersion(version: string, otherVersion: string): boolean {
  const [a, b] = [parseVersion(version), parseVersion(otherVersion)];
  const position = a.numbers.findIndex((number, index) => number !== b.numbers[index]);
  if (position >= 0) return (a.numbers[position] as number) < (b.numbers[position] as number);
  // "1.0.0-beta" comes before "1.0.0".
  if (!a.label.length || !b.label.length) return a.label.length > b.label.length;
  return compareLabels(a.label, b.label) < 0;
}
