import { Component, registryInstance } from '#/runtime';

/** Keeps its entity from being selected for editing. */
export class ManipulationExcluderComponent extends Component {
  static readonly className = 'ManipulationExcluderComponent';

  constructor() {
    super({});
  }
}

registryInstance.register(
  ManipulationExcluderComponent,
  () => {},
  () => new ManipulationExcluderComponent(),
);
