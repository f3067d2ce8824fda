type Optional = string | null | undefined;

/** Abbreviates a count: 1500 is "2k", or "1.5k" with one decimal. */
export function getNumberTextShort(count: number, decimals = 0): string {
  if (count < 1000) return String(count);
  const [unit, suffix] = count < 1_000_000 ? [1000, 'k'] : [1_000_000, 'm'];
  // `toFixed` alone rounds some ties down: 1.15 is stored as slightly less than that.
  const scale = 10 ** decimals;
  return (Math.round((count * scale) / unit) / scale).toFixed(decimals) + suffix;
}

/** @public */
export const extractThumbnailURI = (uri: string): string => uri.replace(/^http:\/\//, 'https://');

/** Returns the caption without the metadata that may follow "##". */
export function extractCaption(caption: Optional): string {
  if (!caption) return 'No caption';
  const end = caption.indexOf('##');
  return end > 0 ? caption.slice(0, end) : caption;
}

/** Truncates a caption with an ellipsis and wraps it in quotes. */
export function formatCaptionToLength(caption: Optional, maxLength: number, withoutQuotes = false): string {
  if (!caption) return '';
  // Cut by code point, so that no surrogate pair is split.
  const characters = [...caption];
  const text = characters.length > maxLength ? `${characters.slice(0, maxLength).join('')}…` : caption;
  return withoutQuotes ? text : `"${text}"`;
}

export const getLocationText = (first: Optional, second: Optional): string =>
  first && second ? `${first}, ${second}` : 'Unknown Location';
