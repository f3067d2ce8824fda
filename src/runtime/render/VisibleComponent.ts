import { Component } from '../scene/Component';
import { registerComponent } from '../scene/componentSerializer';

/** Bit masks of the views that render an entity. */
export const VisibleFilters = {
  None: 0,
  /** The AR view on the phone. */
  AR: 1,
  Remote: 2,
  All: -1,
} as const;

interface VisibleState {
  visible: boolean;
  mask: number;
}

/** Shows or hides its entity, in all views or in some. */
export class VisibleComponent extends Component<VisibleState> {
  static readonly className = 'VisibleComponent';

  constructor(state: Partial<VisibleState> = {}) {
    super({ visible: true, mask: VisibleFilters.All, ...state });
  }

  /** A mask of 0 is ignored. */
  setVisible(visible: boolean, mask?: number): void {
    if (mask) this.setState({ mask });
    this.setState({ visible });
  }

  /** Like `setVisible`, but leaves the other devices as they are. */
  setVisibleHere(visible: boolean, mask?: number): void {
    this._changeHere(() => this.setVisible(visible, mask));
  }

  toggle(): void {
    this.setVisible(!this._state.visible);
  }
}

registerComponent(VisibleComponent);
