import type { LngLat, MapStyle, PointFeature } from './types';

interface StyleJson {
  metadata?: { maxZoom?: number };
  sources?: Record<string, { attribution?: string }>;
  layers?: { type: string; paint?: { 'background-color'?: unknown } }[];
}

export const TOKEN_PARAMETER = 'access_token';
export const IMAGE_SCALE = 3;

/** Pins are drawn wherever they are and do not displace other symbols. */
export const PIN_LAYOUT = {
  'icon-image': ['get', 'icon'] as ['get', string],
  'icon-size': 1,
  'icon-allow-overlap': true,
  'icon-ignore-placement': true,
};

export const featureAt = (coordinates: LngLat): Partial<PointFeature> => ({
  geometry: { type: 'Point', coordinates },
});

/** Adds the token to URLs on the style's host, and to no others. */
export function authorize(url: string, { origin, token }: Pick<MapStyle, 'origin' | 'token'>): string {
  if (!token || !url.startsWith(`${origin}/`) || url.includes(`${TOKEN_PARAMETER}=`)) return url;
  return `${url}${url.includes('?') ? '&' : '?'}${TOKEN_PARAMETER}=${encodeURIComponent(token)}`;
}

export async function fetchMapStyle(url: string, token: string): Promise<MapStyle> {
  const { origin } = new URL(url);
  const response = await fetch(authorize(url, { origin, token }));
  const { ok, status } = response;
  if (!ok) throw Object.assign(new Error(`The map style request failed with status ${status}`), { status });
  const json: StyleJson = await response.json();
  const color = json.layers?.find(({ type }) => type === 'background')?.paint?.['background-color'];
  const credits = new Set(Object.values(json.sources ?? {}).flatMap(({ attribution }) => attribution ?? []));
  return {
    json,
    maxZoom: json.metadata?.maxZoom ?? 22,
    backgroundColor: typeof color === 'string' ? color : 'black',
    attribution: [...credits]
      .join(' ')
      .replace(/<[^>]*>/g, '')
      .replaceAll('&copy;', '©'),
    origin,
    token,
  };
}
