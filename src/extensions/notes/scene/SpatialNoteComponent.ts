import { Component, registryInstance } from '#/runtime';

/** Marks its entity as the marker of the note with this id. */
export class SpatialNoteComponent extends Component<{ id: string }> {
  static readonly className = 'SpatialNoteComponent';
}

registryInstance.register(
  SpatialNoteComponent,
  (serializer, component) => serializer.serializeString('id', component.state().id),
  (deserializer) => new SpatialNoteComponent({ id: deserializer.deserializeString('id') }),
);
