import { clamp, GLTFModelComponent, type Scene } from '#/runtime';
import { OxlError } from '#/runtime/errors/OxlError';
import { type GLTFCatalog, MAX_TOTAL_ITEMS } from './GLTFCatalogs';
import { GLTFPlacerComponent } from './GLTFPlacerComponent';

/** What the placed models of a space cost: a model's weight for its first copy, 1% of the ceiling for each further one. */
export class GLTFBudget {
  /** The footprint from which nothing more can be placed. */
  readonly ceiling: number;
  private readonly maxItemsByUrl = new Map<string, number>();

  constructor(catalogs: readonly GLTFCatalog[]) {
    for (const { title, gltfUrl, maxItems } of catalogs.flatMap((catalog) => Object.values(catalog).flat())) {
      if (maxItems < 1) throw new OxlError(`GLTFCatalogItem '${title} has invalid maxItems: ${maxItems}`);
      this.maxItemsByUrl.set(gltfUrl, maxItems);
    }
    const smallest = Math.min(...this.maxItemsByUrl.values());
    this.ceiling = smallest > MAX_TOTAL_ITEMS ? 0 : 1 - 1 / smallest;
  }

  footprintOf(scene: Scene): number {
    const unit = this.ceiling / 100;
    const seen = new Set<string>();
    let footprint = 0;
    scene.forEachWithComponent(GLTFPlacerComponent, (entity) => {
      const uri = entity.tryGet(GLTFModelComponent)?.state().uri;
      if (uri === undefined) return;
      const weight = 1 / (this.maxItemsByUrl.get(uri) ?? 1);
      footprint += seen.has(uri) ? unit : clamp(weight, unit, this.ceiling / 2);
      seen.add(uri);
    });
    return footprint;
  }
}
