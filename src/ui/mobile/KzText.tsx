import { memo } from 'react';
import { KzText as PanelText, type KzTextProps as PanelTextProps } from '../panelKit/KzText';
import { TextStyles } from '../panelKit/TextStyles';

const VARIANTS = ['headline', 'subheader', 'title', 'caption', 'small', 'link'] as const;

type Variants = { [variant in (typeof VARIANTS)[number]]?: boolean };

/** A text in one of the named sizes: the first one that is set. */
export const KzText = memo(function KzText({
  headline,
  subheader,
  title,
  caption,
  small,
  link,
  style,
  ...other
}: PanelTextProps & Variants) {
  const asked: Variants = { headline, subheader, title, caption, small, link };
  const variant = VARIANTS.find((name) => asked[name]);
  return <PanelText {...other} style={[variant && TextStyles[variant], style]} />;
});
