import { type ComponentType, createElement, memo, useContext } from 'react';
import { StyleSheet } from 'react-native';
import { Colors } from './Colors';
import { DimensionsContext, type Layout } from './DimensionsContext';

interface Theme {
  Colors: typeof Colors;
  Dimensions: Layout;
}

type Computed<P, T> = T | ((theme: Theme, props: P) => T);
/** A number, a string, or a function that eventually returns one. */
type Value<P> = number | string | ((theme: Theme, props: P) => Value<P>);
type Style<P> = { [property: string]: Value<P> };
type Flat = { [property: string]: number | string };

function resolve<P>(value: Value<P>, theme: Theme, props: P): number | string {
  let result = value;
  while (typeof result === 'function') result = result(theme, props);
  return result;
}

const resolveStyle = <P,>(style: Style<P>, theme: Theme, props: P): Flat =>
  Object.fromEntries(Object.entries(style).map(([name, value]) => [name, resolve(value, theme, props)]));

/**
 * Creates a component with styles computed from the colours and layout. `componentStyle` becomes its `style`, and
 * each of `namedStyles` becomes the prop of that name. The caller's props take precedence.
 */
export function createStyledComponent<P extends object>(component: ComponentType<P>) {
  return (
    componentStyle?: Computed<P, Style<P> | null | undefined>,
    namedStyles?: Computed<P, Record<string, Style<P>> | null | undefined>,
  ): ComponentType<P> => {
    // biome-ignore lint/correctness/noComponentHookFactories: called once for each component, when its module loads
    function Styled(props: P) {
      const theme = { Colors, Dimensions: useContext(DimensionsContext) };
      const rootStyle = typeof componentStyle === 'function' ? componentStyle(theme, props) : componentStyle;
      const named = typeof namedStyles === 'function' ? namedStyles(theme, props) : namedStyles;
      const styles: Record<string, Flat> = { style: resolveStyle(rootStyle ?? {}, theme, props) };
      for (const [name, style] of Object.entries(named ?? {}))
        styles[name] = resolveStyle(style, theme, props);
      return createElement(component, { ...StyleSheet.create(styles), ...props });
    }
    return memo(Styled) as unknown as ComponentType<P>;
  };
}
