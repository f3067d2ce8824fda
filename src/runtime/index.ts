// Public runtime API for layers, extensions and hosts. Files in this folder import each other directly.

export { Asset, MaterialAsset, ModelAsset, TextureAsset } from './assets/Asset';
export { AssetCacheManager } from './assets/AssetCacheManager';
export { AssetLib } from './assets/AssetLib';
export { BuiltInMaterialDefs, type MaterialDef } from './assets/materialDefs';
export { HttpClient } from './http/HttpClient';
export { KeyCodes, MouseCodes } from './input/codes';
export { InputEmitter, type InputHandler } from './input/InputEmitter';
export {
  ARInputs,
  HardwareInputs,
  type Input,
  type InputPayloads,
  LifecycleInputs,
  type LifecyclePayload,
  makeInput,
  NativeEventInputs,
  type PayloadOf,
  VREventInputs,
  WebEventInputs,
} from './input/inputs';
export { ChannelLogger, log } from './logging/log';
export { registerComponents } from './registerComponents';
export { AnimationMixerComponent } from './render/AnimationMixerComponent';
export { AudioComponent, PositionalAudioComponent } from './render/AudioComponent';
export { AudioManager } from './render/AudioManager';
export { Camera } from './render/Camera';
export { CameraComponent, CameraTypes } from './render/CameraComponent';
export { getOrCreateTagComponentClass } from './render/getOrCreateTagComponentClass';
export { InstancedGeometryComponent } from './render/InstancedGeometryComponent';
export {
  CommonMaterialPropertyDefaults,
  MaterialComponent,
  type MaterialState,
} from './render/MaterialComponent';
export { ParticleSystemComponent } from './render/ParticleSystemComponent';
export { ProceduralGeometryTypes, ProceduralModelComponent } from './render/ProceduralModelComponent';
export * from './render/renderComponents';
export { SynchronizerRegistry, type ViewSynchronizer } from './render/SynchronizerRegistry';
export { VisibleComponent, VisibleFilters } from './render/VisibleComponent';
export { Component, type ComponentClass } from './scene/Component';
export { CoordinateSystemComponent } from './scene/CoordinateSystemComponent';
export {
  deserializeComponent,
  makeComponentDeserializerFor,
  registerComponent,
  serializeComponent,
} from './scene/componentSerializer';
export { Entity } from './scene/Entity';
export { getGlobalID } from './scene/getGlobalID';
export { removeDuplicates } from './scene/removeDuplicates';
export { Scene } from './scene/Scene';
export { type DeletedContext, SceneDelta } from './scene/SceneDelta';
export { JsonDeserializer } from './scene/serializer/JsonDeserializer';
export { DEFAULT_KEY, JsonSerializer } from './scene/serializer/JsonSerializer';
export { registryInstance } from './scene/serializer/SerializerRegistry';
export { Transform } from './scene/Transform';
export { TransformComponent } from './scene/TransformComponent';
export {
  type ActorNumber,
  ComponentFilterMasks,
  type EntityID,
  PersistenceType,
  SpecialCoordinateSystems,
} from './scene/types';
export { ActionEmitter } from './simulation/ActionEmitter';
export {
  type ActionHandler,
  type ActionInfo,
  type ActionPayloadOf,
  type ActionPayloads,
  LifecycleActions,
  makeAction,
  RoomActions,
} from './simulation/actions';
export { allowVisitorModels } from './simulation/applyPresence';
export { Constants } from './simulation/Constants';
export { LayerSimulator } from './simulation/LayerSimulator';
export { LocalLayerSimulator } from './simulation/LocalLayerSimulator';
export { Queue } from './simulation/Queue';
export { SceneSync } from './simulation/SceneSync';
export { type SimMessage, SimMessageCodes } from './simulation/SimMessage';
export { Simulator } from './simulation/Simulator';
export { SyncHandler } from './simulation/SyncHandler';
export { Analytics } from './space/Analytics';
export { ApplicationContext, type UserConfig } from './space/ApplicationContext';
export { ConnectNimbrelProvider, connectNimbrel } from './space/connectNimbrel';
export { DummySpaceCtxImplementation } from './space/DummySpaceCtxImplementation';
export { createLayerSettings, type LayerSettings } from './space/layerSettings';
export { type FlagsManager, NimbrelAPI } from './space/NimbrelAPI';
export type * from './space/PlatformContext';
export { type CropRecord, parseCropRecord } from './space/parseCropRecord';
export type { MapDataServiceInterface, SpaceCtx, SpaceCtxInit } from './space/SpaceCtx';
export { SpaceCtxImplementation } from './space/SpaceCtxImplementation';
export { SpecialEntityManager } from './space/SpecialEntityManager';
export type * from './space/ViewInterface';
export { type ViewMode, ViewModes, ViewUtils } from './space/ViewUtils';
export { DummyKvs } from './sync/DummyKvs';
export { getSynchronizer, type SynchronizerType, SynchronizerTypes } from './sync/getSynchronizer';
export { clearRooms, InMemoryNetworkTransport } from './sync/InMemoryNetworkTransport';
export type { KeyValueStore } from './sync/KeyValueStore';
export { LayerRemoteStorage } from './sync/LayerRemoteStorage';
export { DummyMasterAllocator, type MasterAllocator, PumbrilMasterAllocator } from './sync/MasterAllocator';
export * from './sync/NetworkTransport';
export { RealtimeSynchronizer } from './sync/RealtimeSynchronizer';
export { RelayNetworkTransport } from './sync/RelayNetworkTransport';
export { SceneStore } from './sync/SceneStore';
export { StandaloneSynchronizer } from './sync/StandaloneSynchronizer';
export type { CheckpointResult, RoomStatus, Synchronizer } from './sync/Synchronizer';
export { decodeSimMessage, encodeSimMessage } from './sync/simMessages';
export { ComponentUtil } from './utils/ComponentUtil';
export { Heap } from './utils/Heap';
export { assertIsWeb, isWeb } from './utils/isWeb';
export {
  Box2,
  Box3,
  Color,
  clamp,
  deg2rad,
  Ease,
  Euler,
  fixNANs,
  Geometry,
  Matrix3,
  Matrix4,
  Plane,
  Quaternion,
  Ray,
  rad2deg,
  Spherical,
  Vector2,
  Vector3,
  Vector4,
} from './utils/math';
export { nonNull } from './utils/nonNull';
export { Range } from './utils/Range';
export { RollingAverage } from './utils/RollingAverage';
export { raycastAgainst, raycastPlane, raycastRay, setRayFromCamera } from './utils/rays';
export { Scheduler } from './utils/Scheduler';
export { Timer } from './utils/Timer';
