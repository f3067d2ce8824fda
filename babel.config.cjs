module.exports = (api) => {
  const isWeb = api.caller((caller) => caller?.platform === 'web');
  return {
    presets: [['babel-preset-expo', { reanimated: false, worklets: false }]],
    plugins: isWeb ? ['./scripts/directImports.cjs'] : [],
  };
};
