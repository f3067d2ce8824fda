import { act, render, screen } from '@testing-library/react';
import { useImperativeHandle } from 'react';
import { View } from 'react-native';
import { expect, test, vi } from 'vitest';
import { settings } from '#/core/config/settings';
import { appState } from '#/platform/appState';
import type { AppState } from '#/platform/appState/types';
import { digest } from '#/platform/digest';
import { files } from '#/platform/files';
import { network } from '#/platform/network';
import { replace } from '#/platform/testing/replace';
import { video } from '#/platform/video';
import type { PlayerProps } from '#/platform/video/types';
import { getCachedVideoUri } from './getCachedVideoUri';
import { Video, type VideoProps } from './Video';

test('caches only complete downloads, and shares them between views', async () => {
  const disk = new Map<string, string>();
  let connected = false;
  const download = vi.fn(async (url: string, to: string) => {
    disk.set(to, `part of ${url}`);
    if (!connected) throw new Error('cut off');
    disk.set(to, url);
  });
  replace(digest, { sha256: async () => 'name' });
  replace(files, {
    caches: '/caches',
    exists: async (path) => disk.has(path),
    url: async (path) => `file://${path}`,
    remove: async (path) => void disk.delete(path),
    move: async (from, to) => {
      disk.set(to, disk.get(from) ?? '');
      disk.delete(from);
    },
    download,
  });

  expect(await getCachedVideoUri('v')).toBe('v');
  expect(disk.size).toBe(0);

  connected = true;
  const both = await Promise.all([getCachedVideoUri('v'), getCachedVideoUri('v')]);
  expect(both).toEqual(['file:///caches/name.mp4', 'file:///caches/name.mp4']);
  await getCachedVideoUri('v');
  expect(download).toHaveBeenCalledTimes(2);
  expect([...disk]).toEqual([['/caches/name.mp4', 'v']]);
});

let player: PlayerProps | undefined;
const seek = vi.fn();

/** A stub that only records its props. */
function Player(props: PlayerProps) {
  player = props;
  useImperativeHandle(props.ref, () => ({ seek }));
  return <View testID="player" style={props.style} />;
}

async function play(props: VideoProps, { online = true } = {}) {
  const listeners = { state: (_: AppState) => {}, network: (_: boolean) => {} };
  const unsubscribe = vi.fn();
  replace(video, { Player });
  replace(network, {
    isConnected: async () => online,
    onChange: (listener) => {
      listeners.network = listener;
      // As on a phone.
      listener(online);
      return unsubscribe;
    },
  });
  replace(appState, {
    current: () => 'active',
    onChange: (listener) => {
      listeners.state = listener;
      return unsubscribe;
    },
  });
  const view = render(<Video mountVideo {...props} />);
  await act(async () => {});
  return { ...view, listeners, ended: unsubscribe };
}

const remote = { uri: 'remote' };
const cached = { performPrefetch: true, getCachedVideoUri: async (url: string) => `cached ${url}` };

test.each<[string, VideoProps, { online?: boolean } | undefined, string | undefined]>([
  [
    'a stream in preference to other sources',
    { muxId: 'm', source: remote, ...cached },
    {},
    `${settings.streamUrl}/m.m3u8`,
  ],
  ['a cached copy', { source: remote, ...cached }, {}, 'cached remote'],
  ['a local file before a remote one', { localSource: { uri: 'local' }, source: remote }, {}, 'local'],
  ['nothing remote without a connection', { source: remote }, { online: false }, undefined],
  ['a local file without a connection', { localSource: { uri: 'local' } }, { online: false }, 'local'],
  ['nothing while mountVideo is false', { source: remote, mountVideo: false }, {}, undefined],
])('plays %s', async (_, props, network_, uri) => {
  await play(props, network_);
  expect(screen.queryByTestId('player') && player?.source.uri).toBe(uri ?? null);
});

test('appears on the first frame, pauses with the app, loops, and removes its listeners', async () => {
  const onEnd = vi.fn();
  const { listeners, ended: unsubscribe, unmount } = await play({ source: remote, loop: true, onEnd });
  const opacity = () => getComputedStyle(screen.getByTestId('player')).opacity;
  expect(opacity()).toBe('0');
  act(() => player?.onReadyForDisplay?.());
  expect(opacity()).not.toBe('0');

  act(() => listeners.state('background'));
  expect(player?.paused).toBe(true);
  act(() => listeners.state('active'));
  expect(player?.paused).toBe(false);

  player?.onEnd?.();
  expect([seek.mock.calls, onEnd.mock.calls.length]).toEqual([[[0]], 1]);

  unmount();
  expect(unsubscribe).toHaveBeenCalledTimes(2);
});

test('a player that fails starts again after growing pauses, or when the connection returns', async () => {
  const { listeners } = await play({ muxId: 'm' });
  vi.useFakeTimers();
  const restart = async (after: () => unknown) => {
    const failed = screen.getByTestId('player');
    act(() => player?.onError?.(new Error('Status 503')));
    await act(after);
    return screen.getByTestId('player') !== failed;
  };
  const wait = (ms: number) => () => vi.advanceTimersByTimeAsync(ms);
  expect(await restart(wait(1000))).toBe(true);
  expect(await restart(wait(1999))).toBe(false);
  await act(wait(1));
  player?.onLoad?.({ duration: 1 });
  expect(await restart(wait(3999))).toBe(false);
  act(() => listeners.network(false));
  expect(screen.queryByTestId('player')).toBeNull();
  act(() => listeners.network(true));
  act(() => player?.onReadyForDisplay?.());
  expect(await restart(wait(1000))).toBe(true);
  vi.useRealTimers();
});

test('a view that unmounts before the first response never subscribes', async () => {
  let resolveRequest = (_: string) => {};
  const prefetch = new Promise<string>((resolve) => {
    resolveRequest = resolve;
  });
  const onChange = vi.fn(() => () => {});
  const { unmount } = await play({
    source: remote,
    performPrefetch: true,
    getCachedVideoUri: () => prefetch,
  });
  replace(network, { onChange });
  unmount();
  await act(async () => resolveRequest('late'));
  expect(onChange).not.toHaveBeenCalled();
});
