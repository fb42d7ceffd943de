/**
 * What a camera sees and a little more. Whoever chooses by it what a picture shows needs to do so only
 * every few metres.
 */
import * as THREE from 'three';

/** A choice holds until the camera has moved by so much (m), or turned out of what was chosen. */
const MOVES = 10;
/** How much wider the view is for that, and the share of it that a turn may use up. */
const WIDER = 1.12;
const TURNS = 0.8;
/** On the move it's made anew every so many pictures, and each has its own: no picture chooses for all. */
const PACE = 6;
/** Who has moved by less stands still (m). */
const STILL = 1;
/** A lens that changed by this share sees something else. */
const LENS = 0.01;
/** After so many pictures it ends all the same: what stands there may have changed. */
const PICTURES = 20;

let outlooks = 0;

export class Outlook {
  private readonly turn = outlooks++ % PACE;
  private readonly ahead = new THREE.Vector3();
  private readonly up = new THREE.Vector3();
  private lens = Number.NaN;
  /** the cosine of how far it may turn */
  private turns = 1;
  private pictures = 0;
  private chosen = 0;

  constructor(
    readonly frustum = new THREE.Frustum(),
    /** from where it was chosen */
    readonly eye = new THREE.Vector3(),
  ) {}

  /** Looks through a camera that stands in its place; false while the last choice holds. */
  look({ matrixWorld, matrixWorldInverse, projectionMatrix }: THREE.Camera): boolean {
    place.setFromMatrixPosition(matrixWorld);
    ahead.setFromMatrixColumn(matrixWorld, 2);
    up.setFromMatrixColumn(matrixWorld, 1);
    const lens = projectionMatrix.elements[5];
    const nr = this.pictures++;
    const moved = place.distanceTo(this.eye);
    if (
      nr - this.chosen < PICTURES &&
      moved < (nr % PACE === this.turn ? STILL : MOVES) &&
      ahead.dot(this.ahead) > this.turns &&
      up.dot(this.up) > this.turns &&
      Math.abs(lens / this.lens - 1) < LENS
    )
      return false;
    this.eye.copy(place);
    this.ahead.copy(ahead);
    this.up.copy(up);
    this.lens = lens;
    this.turns = Math.cos(TURNS * (Math.atan(WIDER / lens) - Math.atan(1 / lens)));
    this.chosen = nr;
    seen.copy(projectionMatrix);
    seen.elements[0] /= WIDER;
    seen.elements[5] /= WIDER;
    this.frustum.setFromProjectionMatrix(seen.multiply(matrixWorldInverse));
    for (const plane of this.frustum.planes) plane.constant += MOVES;
    return true;
  }
}

const place = new THREE.Vector3();
const ahead = new THREE.Vector3();
const up = new THREE.Vector3();
const seen = new THREE.Matrix4();
