const { CodeGenerator, withMainApplication } = require('expo/config-plugins');

const newSrc = `    // React Native sets no limits. A request then waits for minutes on a connection that has gone silent, and later ones
    // use the same HTTP/2 connection. Only this time limit ends that, not the app's own of 30 seconds.
    val cache = okhttp3.Cache(java.io.File(cacheDir, "http-cache"), 10L * 1024 * 1024)
    com.facebook.react.modules.network.OkHttpClientProvider.setOkHttpClientFactory {
      com.facebook.react.modules.network.OkHttpClientProvider.createClientBuilder()
        .cache(cache)
        .connectTimeout(10, java.util.concurrent.TimeUnit.SECONDS)
        .readTimeout(25, java.util.concurrent.TimeUnit.SECONDS)
        .build()
    }`;

/** Expo config plugin. Ends requests and images on Android whose server does not respond. */
module.exports = (config) =>
  withMainApplication(config, (mod) => {
    mod.modResults.contents = CodeGenerator.mergeContents({
      src: mod.modResults.contents,
      tag: 'request-limits',
      anchor: /super\.onCreate\(/,
      offset: 1,
      comment: '//',
      newSrc,
    }).contents;
    return mod;
  });
