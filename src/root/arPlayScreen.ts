import { installExtensions } from '#/extensions/installExtensions';

// Must run before any scene is parsed: one unknown component class makes a stored scene unreadable.
installExtensions();

export { ARPlayScreenComponent } from '#/players/ar/ARPlayScreenComponent';
