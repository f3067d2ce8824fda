const VERSION = /^v?(\d+)\.(\d+)\.(\d+)(?:-([\da-z.-]+))?(?:\+[\da-z.-]+)?$/i;

function partsOf(version: string): { numbers: number[]; label: string[] } {
  const [, major, minor, patch, label] = VERSION.exec(version.trim()) ?? [];
  if (patch === undefined) throw new TypeError(`Invalid Version: ${version}`);
  return { numbers: [Number(major), Number(minor), Number(patch)], label: label?.split('.') ?? [] };
}

/** Numeric identifiers sort before names, and a longer label after its prefix. */
function compareLabels(a: readonly string[], b: readonly string[]): number {
  for (let at = 0; at < a.length && at < b.length; at++) {
    const [one, other] = [a[at] as string, b[at] as string];
    if (one === other) continue;
    const [isNumber, isOtherNumber] = [/^\d+$/.test(one), /^\d+$/.test(other)];
    if (isNumber && isOtherNumber) return Number(one) - Number(other);
    if (isNumber !== isOtherNumber) return isNumber ? -1 : 1;
    return one < other ? -1 : 1;
  }
  return a.length - b.length;
}

/** Compares by semantic version precedence. Throws for an invalid version. */
export function isOlderVersion(version: string, than: string): boolean {
  const [a, b] = [partsOf(version), partsOf(than)];
  const at = a.numbers.findIndex((number, index) => number !== b.numbers[index]);
  if (at >= 0) return (a.numbers[at] as number) < (b.numbers[at] as number);
  // "1.0.0-beta" comes before "1.0.0".
  if (!a.label.length || !b.label.length) return a.label.length > b.label.length;
  return compareLabels(a.label, b.label) < 0;
}
