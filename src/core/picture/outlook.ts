/**
 * What a camera sees and a little more. Whoever chooses by it what a picture shows needs to do so only
 * every few metres.
 */
import * as THREE from 'three';

/** A choice holds while the camera moves by less than this (m) and turns by less (the cosine). */
const MOVES = 3;
const TURNS = Math.cos(0.022);
/** How much wider the view is for that. */
const WIDER = 1.07;
/** A lens that changed by this share sees something else. */
const LENS = 0.01;
/** After so many pictures it ends all the same: what stands there may have changed. */
const PICTURES = 20;

export class Outlook {
  private readonly ahead = new THREE.Vector3();
  private lens = Number.NaN;
  private pictures = 0;

  constructor(
    readonly frustum = new THREE.Frustum(),
    /** from where it was chosen */
    readonly eye = new THREE.Vector3(),
  ) {}

  /** Looks through a camera that stands in its place; false while the last choice holds. */
  look({ matrixWorld, matrixWorldInverse, projectionMatrix }: THREE.Camera): boolean {
    place.setFromMatrixPosition(matrixWorld);
    ahead.setFromMatrixColumn(matrixWorld, 2);
    const lens = projectionMatrix.elements[5];
    if (
      this.pictures++ < PICTURES &&
      place.distanceToSquared(this.eye) < MOVES ** 2 &&
      ahead.dot(this.ahead) > TURNS &&
      Math.abs(lens / this.lens - 1) < LENS
    )
      return false;
    this.eye.copy(place);
    this.ahead.copy(ahead);
    this.lens = lens;
    this.pictures = 0;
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
const seen = new THREE.Matrix4();
