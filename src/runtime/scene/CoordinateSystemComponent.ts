import { Component } from './Component';
import { registerComponent } from './componentSerializer';

/** Names the coordinate system that its entity represents. */
export class CoordinateSystemComponent extends Component<{ name: string }> {
  static readonly className = 'CoordinateSystemComponent';
}

registerComponent(CoordinateSystemComponent);
