import type { ExtensionAPI } from '#/editor/contract/ExtensionAPI';
import { type Entity, Quaternion, Vector3 } from '#/runtime';
import { EditRuntime } from './edit/EditRuntime';
import { GameModeState, GameModeTypes } from './GameModeState';
import { BriskoAnalytics } from './play/BriskoAnalytics';
import { PlayGameState } from './play/PlayGameState';
import { PlayRuntime } from './play/PlayRuntime';
import type { GameConfig } from './service/gameConfig';
import type { Inventory } from './service/inventory';
import { getChannelID, getUserID } from './service/pageIDs';
import { InitializedBriskoUI } from './ui/InitializedBriskoUI';

/** What the game uses of the editor. */
export type GameHost = Pick<
  ExtensionAPI,
  'inputEmitter' | 'viewUtils' | 'scene' | 'analytics' | 'userCanEdit' | 'space' | 'ownership'
>;

/** The game once its configuration and the player's inventory are known. Switches between playing and editing. */
export class InitializedBriskoGameRuntime {
  private readonly editRuntime: EditRuntime;
  private readonly playRuntime: PlayRuntime;
  private readonly playState: PlayGameState;
  private readonly modeState = new GameModeState();
  private hasReportedEdit = false;
  private readonly viewBeforePlay = { position: new Vector3(), quaternion: new Quaternion() };

  constructor(
    private readonly host: GameHost,
    private readonly config: GameConfig,
    inventory: Inventory,
  ) {
    const { inputEmitter, viewUtils, scene } = host;
    const playState = new PlayGameState(inventory);
    this.playState = playState;
    const profile = { discordChannelID: getChannelID(), discordUserID: getUserID() };
    const analytics = new BriskoAnalytics(host.analytics, playState, profile);
    this.editRuntime = new EditRuntime(viewUtils, scene);
    const editAPI = this.editRuntime.api();
    this.playRuntime = new PlayRuntime(inputEmitter, viewUtils, scene, editAPI, config, analytics, playState);
  }

  /** Adds progress that could not be read before the game started. */
  addProgress(inventory: Inventory): void {
    this.playState.addProgress(inventory);
  }

  play(): void {
    const { viewUtils } = this.host;
    viewUtils.getPosition(this.viewBeforePlay.position);
    viewUtils.getQuaternion(this.viewBeforePlay.quaternion);
    this.playRuntime.api().setHowToPlayShowing(false);
    this.playRuntime.start();
    this.editRuntime.stop(true);
    this.modeState.setRuntime(GameModeTypes.PLAY);
  }

  edit(): void {
    this.playRuntime.stop();
    if (this.modeState.runtime() === GameModeTypes.PLAY) {
      // The game leaves the camera too close to the proxies to place them.
      this.host.viewUtils.setPosition(this.viewBeforePlay.position);
      this.host.viewUtils.setQuaternion(this.viewBeforePlay.quaternion);
    }
    this.editRuntime.start();
    this.modeState.setRuntime(GameModeTypes.EDIT);
  }

  quit(): void {
    this.playRuntime.stop();
    this.editRuntime.stop(false);
    this.modeState.setRuntime(GameModeTypes.QUIT);
  }

  private readonly handleEdit = (entity?: Entity): void => {
    if (entity) this.host.ownership.requestOwnership(entity);
    // The app waits for a save before it closes the page only if it was notified of an edit.
    if (this.hasReportedEdit) return;
    this.hasReportedEdit = true;
    this.host.space.makeRepublishable();
  };

  render() {
    return (
      <InitializedBriskoUI
        playAPI={this.playRuntime.api()}
        editAPI={this.editRuntime.api()}
        onEdit={this.handleEdit}
        modeState={this.modeState}
        playState={this.playRuntime.state()}
        inputEmitter={this.host.inputEmitter}
        scene={this.host.scene}
        config={this.config}
      />
    );
  }
}
