import { type ComponentType, createElement, lazy, Suspense } from 'react';
import { page } from '#/platform/page';

type Load = () => Promise<{ default: ComponentType }>;

/** Pages that show single components, at "/debug/<name>". Excluded from releases. */
const PAGES = new Map<string, Load>(
  process.env.EXPO_PUBLIC_DEBUG_PAGES
    ? [
        ['gallery', () => import('#/dev/gallery/Gallery')],
        ['panel-kit', () => import('#/dev/gallery/PanelKitGallery')],
        ['rich-text', () => import('#/dev/gallery/RichTextGallery')],
        ['mobile', () => import('#/dev/gallery/MobileGallery')],
        ['map', () => import('#/dev/gallery/MapGallery')],
        ['rating', () => import('#/dev/gallery/RatingPage')],
        ['anchors', () => import('#/dev/gallery/AnchorSelectionOverlay')],
        ['layer', () => import('#/dev/layer/LayerPage')],
      ]
    : [],
);

/** Returns the debug page that the URL names, if any. */
export function debugPage(): ComponentType | undefined {
  const name = /^\/debug\/([^/]+)/.exec(page.path)?.[1];
  const load = name && PAGES.get(name);
  if (!load) return undefined;
  const Loaded = lazy(load);
  return () => createElement(Suspense, null, createElement(Loaded));
}
