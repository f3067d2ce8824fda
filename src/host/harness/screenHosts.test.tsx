/*
 * Renders a `LayerClientWrapper` inside a `ViewManager` with stubs that append to one `calls`
 * array, so the tests can check the order of lifecycle steps across objects. `setUp` builds a
 * fresh array and stubs for each test, `element` describes the tree for given props, and `finish`
 * completes the pending layer setup. A tree must be rendered before `finish` is called, because
 * the harness's `setup` supplies the resolver that `finish` uses.
 */
import { render } from '@testing-library/react';
import { expect, test, vi } from 'vitest';
import { ViewModes, ViewUtils } from '#/runtime';
import { MockController } from '../mocks/MockController';
import { MockSpaceInterface } from '../mocks/MockSpaceInterface';
import type { LayerClientHarness } from './LayerClientHarness';
import { LayerClientWrapper } from './LayerClientWrapper';
import type { NimbrelRuntime } from './NimbrelRuntime';
import { ViewManager } from './ViewManager';

function setUp() {
  const calls: string[] = [];
  const log = (call: string) => () => void calls.push(call);
  let load = () => {};
  const harness = {
    setup() {
      // Reads the mode at call time, so the log shows whether `ViewManager` had already applied AR
      // when the layer was set up.
      calls.push(`setup in ${viewUtils.viewMode()}`);
      return new Promise<void>((resolve) => {
        load = resolve;
      });
    },
    destroy: log('destroy'),
    setActive: (isActive: boolean) => void calls.push(`active ${isActive}`),
  } as unknown as LayerClientHarness;
  const viewUtils = new ViewUtils();
  const runtime = {
    runtimeContext: { viewUtils },
    layerClientHarness: harness,
    gameLoopManager: { start: log('start'), stop: log('stop') },
  } as unknown as NimbrelRuntime;
  const controller = Object.assign(new MockController(), { updateProps: vi.fn() });
  const layerClient = { name: 'layer', controller };
  const inputs = [{ register: log('register'), unregister: log('unregister') }];
  const spaceInterface = new MockSpaceInterface();
  const flagsManager = { getValues: () => ({}) };
  const element = (active: boolean, layerProps?: object | null, client = layerClient) => (
    <ViewManager runtime={runtime} mode={ViewModes.AR} inputs={inputs}>
      <LayerClientWrapper
        layerClientHarness={harness}
        layerClient={client}
        spaceInterface={spaceInterface}
        flagsManager={flagsManager}
        active={active}
        layerProps={layerProps}
        onClientLoaded={log('loaded')}
      />
    </ViewManager>
  );
  const finish = async () => {
    // Resolving queues the reactions of the setup promise ahead of the continuation of the await
    // below, so callbacks attached directly to that promise have run when `finish` returns.
    load();
    await Promise.resolve();
  };
  return { calls, controller, finish, element };
}

test('a screen mounts its layer, runs it and cleans up', async () => {
  const { calls, finish, element } = setUp();
  const { rerender, unmount } = render(element(false));
  // `splice(0)` returns the log and empties it, so each expectation sees only the calls since the
  // previous one.
  expect(calls.splice(0)).toEqual(['setup in AR', 'register', 'start']);
  rerender(element(true));
  await finish();
  expect(calls.splice(0)).toEqual(['active true', 'loaded', 'active true']);
  unmount();
  expect(calls).toEqual(['unregister', 'stop', 'destroy']);
});

test('an unmounted screen does not affect the next one', async () => {
  const { calls, finish, element } = setUp();
  render(element(true)).unmount();
  // Setup completes after the unmount here; a late `loaded` or `active` entry would follow
  // `destroy` and fail the test.
  await finish();
  expect(calls.at(-1)).toBe('destroy');
});

test('a layer receives changed props, and cannot be swapped', () => {
  // React reports errors thrown while rendering to the console, and the swap below throws on
  // purpose.
  vi.spyOn(console, 'error').mockImplementation(() => {});
  const { controller, element } = setUp();
  const first = { at: 1 };
  const { rerender } = render(element(true, first));
  const next = { at: 2 };
  rerender(element(true, next));
  rerender(element(true, null));
  // Neither the initial props nor the later null reaches `updateProps`; only the change from
  // `first` to `next` does.
  expect(controller.updateProps.mock.calls).toEqual([[next]]);
  expect(() => rerender(element(true, null, { name: 'other', controller }))).toThrow(
    'layerClient changed during runtime',
  );
  vi.restoreAllMocks();
});
