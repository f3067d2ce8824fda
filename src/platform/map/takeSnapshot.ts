import type { Map as WebMap } from 'maplibre-gl';
import { createWebMap } from './createWebMap';
import type { MapStyle, SnapshotOptions } from './types';

/** The size of the world at zoom 0, in points. */
const WORLD_SIZE = 512;

// A page has few WebGL contexts and the 3D views need them: snapshots queue for one hidden map, which is removed
// as soon as the queue is empty.
let hidden: { map: WebMap; mapStyle: MapStyle } | undefined;
let queue: Promise<unknown> = Promise.resolve();
let pending = 0;

function release(): void {
  hidden?.map.getContainer().remove();
  hidden?.map.remove();
  hidden = undefined;
}

function hiddenMap(mapStyle: MapStyle): WebMap {
  if (hidden?.mapStyle === mapStyle) return hidden.map;
  release();
  const container = document.createElement('div');
  container.style.cssText = 'position: fixed; top: 0; right: 100%; visibility: hidden';
  const map = createWebMap(container, mapStyle, {
    interactive: false,
    trackResize: false,
    fadeDuration: 0,
    minZoom: -2,
    canvasContextAttributes: { preserveDrawingBuffer: true },
  });
  document.body.append(container);
  hidden = { map, mapStyle };
  return map;
}

function untilIdle(map: WebMap): Promise<void> {
  const subscriptions: { unsubscribe(): void }[] = [];
  return new Promise<void>((resolve, reject) => {
    subscriptions.push(
      map.on('idle', () => resolve()),
      map.on('error', ({ error }) => reject(error)),
      map.on('webglcontextlost', () => reject(new Error('The map lost its WebGL context'))),
    );
    map.triggerRepaint();
  }).finally(() => {
    for (const subscription of subscriptions) subscription.unsubscribe();
  });
}

async function render(options: SnapshotOptions, mapStyle: MapStyle): Promise<string> {
  const { center, zoom, pitch, bearing, width, height } = options;
  const map = hiddenMap(mapStyle);
  Object.assign(map.getContainer().style, { width: `${width}px`, height: `${height}px` });
  // The lowest zoom shows the whole world, whatever the size of the image.
  map.resize().jumpTo({ center, zoom: zoom || Math.min(0, Math.log2(width / WORLD_SIZE)), pitch, bearing });
  await untilIdle(map);

  const source = map.getCanvas();
  const canvas = Object.assign(document.createElement('canvas'), {
    width: source.width,
    height: source.height,
  });
  const context = canvas.getContext('2d') as CanvasRenderingContext2D;
  context.scale(source.width / width, source.height / height);
  // The map is transparent beyond the poles.
  context.fillStyle = mapStyle.backgroundColor;
  context.fillRect(0, 0, width, height);
  context.drawImage(source, 0, 0, width, height);
  const blob = await new Promise<Blob | null>((resolve) => canvas.toBlob(resolve));
  if (!blob) throw new Error('The snapshot could not be encoded');
  return URL.createObjectURL(blob);
}

/** Renders a map into a PNG and resolves to its object URL. */
export function takeSnapshot(options: SnapshotOptions, mapStyle: MapStyle): Promise<string> {
  pending++;
  const snapshot = queue.then(() => render(options, mapStyle));
  // After a failure the map may lack its data, so the next snapshot starts with a new one.
  queue = snapshot.catch(release).then(() => --pending === 0 && release());
  return snapshot;
}
