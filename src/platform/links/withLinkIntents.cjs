const { CodeGenerator, withMainActivity } = require('expo/config-plugins');

const insertions = [
  {
    tag: 'first-link',
    anchor: /super\.onCreate\(/,
    offset: 0,
    newSrc: `    // Restored, or started from the recent apps: its link has been opened before.
    val isFromHistory = intent.flags and android.content.Intent.FLAG_ACTIVITY_LAUNCHED_FROM_HISTORY != 0
    if (savedInstanceState != null || isFromHistory) intent.data = null
    // Scripts that have outlived an earlier activity do not ask for the initial link again.
    val host = reactActivityDelegate.reactHost
    if (host?.currentReactContext != null) host.onNewIntent(intent)`,
  },
  {
    tag: 'early-link',
    anchor: /class MainActivity/,
    offset: 1,
    newSrc: `  override fun onNewIntent(intent: android.content.Intent) {
    // Scripts that are still loading will ask for the initial link. A kept notification would open again after a change
    // of the system's text size, which restarts the activity.
    if (intent.data != null) setIntent(intent)
    super.onNewIntent(intent)
  }
`,
  },
];

/** Expo config plugin. React Native only passes on a link that starts the app, or that arrives while its scripts run. */
module.exports = (config) =>
  withMainActivity(config, (mod) => {
    for (const insertion of insertions) {
      const src = mod.modResults.contents;
      mod.modResults.contents = CodeGenerator.mergeContents({ src, comment: '//', ...insertion }).contents;
    }
    return mod;
  });
