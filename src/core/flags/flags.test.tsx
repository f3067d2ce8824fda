/*
 * Tests how flags resolve, from the manager alone up to the React provider. Most manager tests
 * drive a mock service by hand: `start` completes the connection and `change` alters a value and
 * fires its listener. The others put the real adapters over the platform's client and store,
 * seeding stored values before a manager exists, because its constructor starts reading at once.
 */
import { act, render } from '@testing-library/react';
import { type ContextType, useContext } from 'react';
import { expect, test, vi } from 'vitest';
import { remoteFlags } from '#/platform/remoteFlags';
import { createRemoteFlags } from '#/platform/remoteFlags/createRemoteFlags';
import { FlagStore } from '#/platform/remoteFlags/FlagStore';
import { store } from '#/platform/store';
import { replace } from '#/platform/testing/replace';
import { FlagsContext, FlagsContextContainer } from './FlagsContext';
import { FlagsManager, type FlagUser, type RemoteFlags } from './FlagsManager';
import { LaunchDarklyRemoteFlags } from './LaunchDarklyRemoteFlags';
import { makeFlag } from './makeFlag';
import { PersistentFlagOverrides } from './PersistentFlagOverrides';
import { RemoteConfigUtil } from './RemoteConfigUtil';

const flags = { on: makeFlag(false), count: makeFlag(80), text: makeFlag('old') };

/** A mock flag service whose responses the test controls. */
function createRemote(values: Record<string, unknown> = {}) {
  const sent: FlagUser[] = [];
  const listeners = new Map<string, () => void>();
  // Replaced by the promise's resolver as soon as the manager's constructor calls `initialize`, so
  // `start` works right after construction.
  let ready = () => {};
  const remote: RemoteFlags = {
    initialize: (user) => {
      sent.push(user);
      return new Promise((resolve) => {
        ready = resolve;
      });
    },
    setUserProperties: (user) => sent.push(user),
    // A name without a value yields the default, which the manager treats as unset, so its source
    // stays `DEFAULT`.
    variation: async (name, defaultValue) => values[name] ?? defaultValue,
    registerListener: (name, listener) => listeners.set(name, listener),
    unregisterListener() {},
  };
  // A timer fires after the pending promise callbacks, so the manager has applied its reads by
  // then.
  const flush = () => new Promise((resolve) => setTimeout(resolve));
  return {
    remote,
    sent,
    start: () => {
      ready();
      return flush();
    },
    // Works only after `start`, since the manager registers its listeners once `initialize` has
    // settled. The value is stored first because the listener reads it again through `variation`.
    change: (name: string, value: unknown) => {
      values[name] = value;
      listeners.get(name)?.();
      return flush();
    },
  };
}

test('an override takes precedence over the remote value, and the remote value over the default', async () => {
  const { remote, start, change } = createRemote({ on: true, count: 'many' });
  const manager = new FlagsManager(flags, undefined, remote);
  // Still the defaults, because even the first remote read needs a few promise callbacks to
  // finish.
  expect(manager.getValues()).toEqual({ on: false, count: 80, text: 'old' });

  await start();
  // A value of the wrong type is ignored.
  expect(manager.getValues()).toEqual({ on: true, count: 80, text: 'old' });

  manager.getState().overrides.text.set('mine');
  // The remote value is recorded although the override hides it, so clearing the override below
  // reveals `theirs` without another read.
  await change('text', 'theirs');
  expect(manager.getState().flagsSettings.text).toEqual({ value: 'mine', source: 'OVERRIDE' });
  manager.getState().overrides.text.clear();
  expect(manager.getState().flagsSettings.text).toEqual({ value: 'theirs', source: 'REMOTE' });

  // An unchanged value must keep the same state object, or consumers would render again for
  // nothing.
  const before = manager.getState();
  await change('text', 'theirs');
  expect(manager.getState()).toBe(before);
});

test('without a network, the flags have the values of the last run', async () => {
  // Plays the part of an earlier run. `many` has the wrong type for `count`, which therefore stays
  // at 80.
  new FlagStore().setAll({ on: true, count: 'many' });
  // A browser keeps trying to connect.
  replace(
    remoteFlags,
    createRemoteFlags(new FlagStore(), () => new Promise(() => {})),
  );
  // The connection never completes, so the values can only come from the read that the manager
  // starts before awaiting `initialize`.
  const manager = new FlagsManager(flags, undefined, new LaunchDarklyRemoteFlags());
  await vi.waitFor(() => expect(manager.getValues()).toEqual({ on: true, count: 80, text: 'old' }));
});

test('a user who signed in before the service was ready is reported afterwards', async () => {
  const { remote, sent, start } = createRemote();
  const manager = new FlagsManager(flags, undefined, remote, { key: 'LoggedOutUser' });
  manager.setUserProperties({ key: 'sub-1' });
  // The mock also records the call made before the service was ready, which the real adapter would
  // ignore. Cutting it leaves the second entry to come only from the manager's repeat after
  // `initialize`.
  sent.length = 1;
  await start();
  expect(sent).toEqual([{ key: 'LoggedOutUser' }, { key: 'sub-1' }]);
  // A user without a key counts as signed out.
  manager.setUserProperties({});
  expect(sent.at(-1)).toEqual({ key: 'LoggedOutUser' });
});

/**
 * Holds the context value of the latest render, so that tests can read it outside the component.
 */
let flagsState: ContextType<typeof FlagsContext>;
function FlagsProbe() {
  flagsState = useContext(FlagsContext);
  return null;
}

test('an override applies immediately, persists and can be removed', async () => {
  await store.set('flags-debug', 'true');
  // Fails to parse, which must leave this one flag at its default without stopping `debug` from
  // loading.
  await store.set('flags-enableAR', '{broken');
  render(
    <FlagsContextContainer
      persistentFlags={new PersistentFlagOverrides('flags')}
      remoteFlags={createRemote().remote}
    >
      <FlagsProbe />
    </FlagsContextContainer>,
  );
  // The stored overrides arrive after the first render, so the wait runs inside `act` to let React
  // apply the update.
  await act(() => vi.waitFor(() => expect(flagsState.manager.getValues().debug).toBe(true)));
  expect(flagsState.settings).toMatchObject({ debug: true, enableAR: false });

  act(() => flagsState.overrides.advancedMode.set(true));
  expect(flagsState.flagsSettings.advancedMode).toEqual({ value: true, source: 'OVERRIDE' });
  expect(await store.get('flags-advancedMode')).toBe('true');
  act(() => flagsState.overrides.advancedMode.clear());
  expect(flagsState.flagsSettings.advancedMode).toEqual({ value: false, source: 'DEFAULT' });
  // Clearing removes the entry instead of storing `false`, so a later run would see no override.
  expect(await store.get('flags-advancedMode')).toBeUndefined();
});

test('nested settings flatten to their leaves', () => {
  // The empty object `c` counts as a leaf and keeps its path `a_c`.
  expect(new RemoteConfigUtil().flattenAllKeys({ a: { b: 1, c: {} }, d: 'x' })).toEqual(['a_b', 'a_c', 'd']);
});
