import { act, screen as page, render } from '@testing-library/react';
import type { ReactNode } from 'react';
import { Text, View, type ViewStyle } from 'react-native';
import { beforeEach, expect, test, vi } from 'vitest';
import type { KeyboardShowEvent } from '#/platform/keyboard/types';
import { replace } from '#/platform/testing/replace';
import type { Layout } from './DimensionsContext';

const setWindowSize = (innerWidth: number, innerHeight: number) =>
  Object.assign(window, { innerWidth, innerHeight });

// Many values are measured once, at module load.
beforeEach(() => {
  vi.resetModules();
});

test.each([
  [568, 'small always'],
  [569, 'other always'],
])('renders the matching content at window height %i', async (height, shown) => {
  setWindowSize(320, height);
  const { MediaQuery } = await import('./MediaQuery');
  const { container } = render(
    <>
      <MediaQuery onlySmall>
        <Text>small </Text>
      </MediaQuery>
      <MediaQuery excludeSmall>
        <Text>other </Text>
      </MediaQuery>
      <MediaQuery onlySmall excludeSmall>
        <Text>never </Text>
      </MediaQuery>
      <MediaQuery>
        <Text>always</Text>
      </MediaQuery>
    </>,
  );
  expect(container.textContent).toBe(shown);
});

test('updates the layout when the keyboard toggles', async () => {
  setWindowSize(411, 811);
  const { keyboard } = await import('#/platform/keyboard');
  const { DimensionsContext, DimensionsContextContainer } = await import('./DimensionsContext');
  let show: (event: KeyboardShowEvent) => void = () => {};
  let hide = () => {};
  const unsubscribe = vi.fn();
  replace(keyboard, {
    onShow(listener) {
      show = listener;
      return unsubscribe;
    },
    onHide(listener) {
      hide = listener;
      return unsubscribe;
    },
  });
  let layout = {} as Layout;
  const view = render(
    <DimensionsContextContainer>
      <DimensionsContext.Consumer>
        {(value) => {
          layout = value;
          return null;
        }}
      </DimensionsContext.Consumer>
    </DimensionsContextContainer>,
  );
  expect(layout).toMatchObject({ availableHeight: 811, keyboardIsOpen: false, deviceSize: 'REGULAR' });
  expect([layout.minWidth(360), layout.maxWidth(360)]).toEqual([false, true]);

  act(() => show({ endCoordinates: { height: 300 } }));
  expect(layout).toMatchObject({ availableHeight: 511, keyboardIsOpen: true });
  act(() => show({}));
  expect(layout).toMatchObject({ availableHeight: 811, keyboardIsOpen: false });
  act(() => show({ endCoordinates: { height: 300 } }));
  setWindowSize(411, 812);
  act(() => hide());
  expect(layout).toMatchObject({ availableHeight: 812, keyboardIsOpen: false, deviceSize: 'LARGE' });

  view.unmount();
  expect(unsubscribe).toHaveBeenCalledTimes(2);
});

interface BoxProps {
  size: number;
  style?: ViewStyle;
  innerStyle?: ViewStyle;
  children?: ReactNode;
}

function Box({ style, innerStyle, children }: BoxProps) {
  return (
    <View testID="outer" style={style}>
      <View testID="inner" style={innerStyle}>
        {children}
      </View>
    </View>
  );
}

test('computes styles from the theme and props, and lets the caller override them', async () => {
  const { createStyledComponent } = await import('./createStyledComponent');
  const Styled = createStyledComponent(Box)(
    { paddingTop: () => () => 8, width: (_, { size }) => size },
    ({ Colors }) => ({ innerStyle: { backgroundColor: Colors.Purple } }),
  );
  const style = (id: string) => getComputedStyle(page.getByTestId(id));
  const view = render(<Styled size={40} />);
  expect(style('outer')).toMatchObject({ paddingTop: '8px', width: '40px' });
  expect(style('inner').backgroundColor).toBe('rgb(139, 94, 244)');
  view.rerender(<Styled size={40} style={{ width: 10 }} />);
  expect(style('outer')).toMatchObject({ paddingTop: '0px', width: '10px' });
});
