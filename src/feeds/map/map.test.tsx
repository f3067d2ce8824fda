import { render, screen, waitFor } from '@testing-library/react';
import { expect, onTestFinished, test, vi } from 'vitest';
import { maps } from '#/platform/map';
import { authorize } from '#/platform/map/mapStyle';
import { replace } from '#/platform/testing/replace';
import { MapboxController, MapboxSnapshotImage, MapConstants } from './MapModule';

const { INITIAL_CENTER_COORDINATE: INITIAL, MIDDLE_OF_NOWHERE_COORDINATE: NOWHERE } = MapConstants;
const SPACE = { location: { latitude: 38, longitude: -9 }, hideGPS: false, deletedAt: null };

test.each([
  ['a located space', SPACE, [-9, 38], true],
  ['a hidden location', { ...SPACE, hideGPS: true }, [-9, 38], false],
  ['no location', { ...SPACE, location: null }, NOWHERE, true],
  ['a deleted space', { ...SPACE, deletedAt: 'today' }, INITIAL, false],
  ['no space', undefined, INITIAL, false],
])('centre and pin for %s', (_, space, center, hasPin) => {
  const children = vi.fn();
  const spaceListState = { spaces: space ? [space] : [], selectedSpaceIndex: 0 };
  render(
    <MapboxController spaceListState={spaceListState} enableHideGPSPin>
      {children}
    </MapboxController>,
  );
  const [{ centerCoordinate, selectedSpaceJSON }] = children.mock.lastCall ?? [];
  expect([centerCoordinate, Boolean(selectedSpaceJSON)]).toEqual([center, hasPin]);
});

test('a snapshot is taken once per place and size, and never without a size', async () => {
  const snapshot = vi.fn<typeof maps.snapshot>(async () => ({ uri: 'blob:map', attribution: '© Mapmakers' }));
  replace(maps, { snapshot });
  const tile = (longitude: number | null, width = 100) => (
    <MapboxSnapshotImage coordinates={{ latitude: 5, longitude }} zoom={15} width={width} height={80} />
  );
  render(tile(0)).rerender(tile(7));
  await screen.findByLabelText('Map');
  render(tile(null));
  render(tile(7, 0));
  expect(screen.getAllByLabelText('Map')).toHaveLength(2);
  expect(screen.getAllByText('© Mapmakers')).toHaveLength(2);
  expect(snapshot.mock.calls).toMatchObject([[{ center: [0, 5], width: 100, height: 150, pitch: 30 }]]);
});

test('a failed snapshot stops loading', async () => {
  replace(maps, { snapshot: () => Promise.reject(new Error('offline')) });
  render(
    <MapboxSnapshotImage coordinates={{ latitude: 6, longitude: 6 }} zoom={15} width={100} height={80} />,
  );
  await waitFor(() => expect(screen.queryByLabelText('Loading')).toBeNull());
});

test('the style of a map is requested until it has loaded', async () => {
  vi.useFakeTimers();
  const fetch = vi.fn(() => new Promise(() => {})).mockRejectedValueOnce(new TypeError('Failed to fetch'));
  vi.stubGlobal('fetch', fetch);
  onTestFinished(() => {
    vi.useRealTimers();
    vi.unstubAllGlobals();
  });
  render(
    <maps.View
      styleUrl="https://maps.example/style"
      center={[-9, 38]}
      zoom={3}
      pitch={0}
      animated
      images={{}}
    />,
  );
  await vi.advanceTimersByTimeAsync(10_000);
  expect(fetch.mock.calls.length).toBeGreaterThan(1);
});

test('the access token goes only to the host of the style', () => {
  const urls = ['https://maps.example/tile?x=1', 'https://maps.example.org/tile'];
  expect(urls.map((url) => authorize(url, { origin: 'https://maps.example', token: 't' }))).toEqual([
    'https://maps.example/tile?x=1&access_token=t',
    urls[1],
  ]);
});
