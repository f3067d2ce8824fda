export { AtmosphericSpecs } from './AtmosphericSpecs';
export { AtmospherePresetAtKey, AtmosphericsCatalog, AtmosphericsThumbnailUrls } from './AtmosphericsCatalog';
export { AtmosphericsManager, GroundTagComponent, SkyboxTagComponent } from './AtmosphericsManager';
export { findHorizonColor, GradientTextureGenerator } from './GradientTextureGenerator';
