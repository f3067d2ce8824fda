import { readFile } from 'node:fs/promises';
import { createRequire } from 'node:module';
import { promisify } from 'node:util';
import { gzip } from 'node:zlib';
import type { MultiPolygon, Position } from 'geojson';
import { merge, mesh } from 'topojson-client';
import { json } from '../http/HttpResponse';
import { originOf } from '../http/originOf';
import type { Routes } from '../http/Router';

const round = (degrees: number) => Math.round(degrees * 100) / 100;

/** Removes the jumps at the antimeridian, which would be drawn as bands across the world. */
function unwrap(line: Position[]): Position[] {
  let previous: number | undefined;
  return line.map(([longitude = 0, latitude = 0]) => {
    previous = longitude + 360 * Math.round(((previous ?? longitude) - longitude) / 360);
    return [round(previous), round(latitude)];
  });
}

/** A ring that circles a pole does not close once it is unwrapped: it is closed along the map's edge. */
function closeRing(ring: Position[]): Position[] {
  const [start = 0, latitude = 0] = ring[0] ?? [];
  const [end = 0] = ring.at(-1) ?? [];
  const pole = Math.sign(latitude) * 90;
  return start === end ? ring : [...ring, [end, pole], [start, pole], [start, latitude]];
}

/** Land and borders from Natural Earth (public domain), as GeoJSON. */
async function buildWorld(): Promise<string> {
  const path = createRequire(import.meta.url).resolve('world-atlas/countries-50m.json');
  const topology = JSON.parse(await readFile(path, 'utf8'));
  const { land, countries } = topology.objects;
  const polygons: MultiPolygon['coordinates'] = merge(topology, land.geometries).coordinates;
  const borders = mesh(topology, countries, (a, b) => a !== b).coordinates;
  const geometries = {
    land: { type: 'MultiPolygon', coordinates: polygons.map((rings) => rings.map(unwrap).map(closeRing)) },
    borders: { type: 'MultiLineString', coordinates: borders.map(unwrap) },
  };
  return JSON.stringify({
    type: 'FeatureCollection',
    features: Object.entries(geometries).map(([kind, geometry]) => ({
      type: 'Feature',
      properties: { kind },
      geometry,
    })),
  });
}

const layer = (id: string, type: string, paint: object) => ({
  id,
  type,
  source: 'world',
  filter: ['==', ['get', 'kind'], id],
  paint,
});

/** A dark world map that works offline, in place of a map service. */
export function baseMapRoutes(): Routes {
  let world: Promise<{ plain: string; gzipped: Buffer }> | undefined;
  return {
    'GET /basemap/style.json': ({ request }) =>
      json({
        version: 8,
        name: 'Plenoro dark',
        // At higher zoom levels this data is one flat colour.
        metadata: { maxZoom: 4 },
        sources: { world: { type: 'geojson', data: `${originOf(request)}/basemap/world.json` } },
        layers: [
          { id: 'sea', type: 'background', paint: { 'background-color': '#10152e' } },
          layer('land', 'fill', { 'fill-color': '#343b5e' }),
          layer('borders', 'line', { 'line-color': '#606894', 'line-width': 0.6 }),
        ],
      }),

    async 'GET /basemap/world.json'({ request }) {
      world ??= buildWorld().then(async (plain) => ({ plain, gzipped: await promisify(gzip)(plain) }));
      const { plain, gzipped } = await world;
      const headers = {
        'Content-Type': 'application/geo+json',
        'Cache-Control': 'max-age=86400',
        Vary: 'Accept-Encoding',
      };
      return request.headers['accept-encoding']?.includes('gzip')
        ? { headers: { ...headers, 'Content-Encoding': 'gzip' }, body: gzipped }
        : { headers, body: plain };
    },
  };
}
