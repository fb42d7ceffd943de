/** What scripts outside the game may use. */
import * as THREE from 'three';
import { carMesh } from '../cars/carmesh';
import { stickerCanvas } from '../cars/outfit/stickertexture';
import { carWheelMounts, wheelMesh } from '../cars/wheels/mounts';
import { clamp, hex2rgb3, mixc, V3, wrapPi } from '../core/base/math';
import { formatTime } from '../core/base/text';
import { Engine } from '../core/picture/engine';
import { bol, cilinder, doos, kegel, leegMesh, push3, push4, voegToe } from '../core/shapes/mesh';
import { STICKERS } from '../data/stickers';
import { statsToPhysics } from '../race/model/cartypes';
import { finalMultiplier } from '../race/setup/newrace';
import { BIOOM } from '../track/model/biomes';
import { CIRCUITS, circuitById, KERB_W, ROAD_HALF } from '../track/model/circuits';
import { buildPath, sampleAt } from '../track/model/path';
import { themeFor } from '../track/model/themes';
import { buildTrackMesh } from '../track/road/road';
import { gkTijden } from '../ui/friends/times';

/**
 * The game's builders and tables for scripts outside it, as window.MervaldCircuit3D. The car
 * builders are the plain ones, without the cars that later tables add.
 */
export function publish(): void {
  window.__stickerIds = () => STICKERS.map(({ id }) => id);
  window.__stickerUrl = (id, first, second) =>
    stickerCanvas(id, first, second, 256)?.toDataURL() ?? '';
  window.gkTijden = gkTijden;
  window.MervaldCircuit3D = {
    THREE,
    Engine,
    V3,
    mesh: { leegMesh, doos, cilinder, kegel, bol, voegToe, push3, push4 },
    hex2rgb3,
    mixc,
    clamp,
    wrapPi,
    CIRCUITS,
    circuitById,
    buildPath,
    sampleAt,
    buildTrackMesh,
    themeFor,
    BIOOM,
    carMesh: carMesh.base,
    wheelMesh,
    carWheelMounts: carWheelMounts.base,
    statsToPhysics,
    finalMultiplier,
    formatTime,
    ROAD_HALF,
    KERB_W,
  };
}

/** The same for the builder of worlds, which comes after the menu. */
export async function publishWorlds(): Promise<void> {
  const { bouwWereld } = await import('./world');
  Object.assign(window.MervaldCircuit3D ?? {}, { bouwWereld });
}
