/**
 * Runs in the page before the game: `window.gpu` counts what stays on the graphics card, and nothing is
 * rasterised, so that a computer without a card is quick about it.
 */
export function countGpu() {
  const gpu = { buffers: 0, textures: 0, programs: 0 };
  window.gpu = gpu;
  const gl = WebGL2RenderingContext.prototype;
  for (const [field, kind] of [
    ['buffers', 'Buffer'],
    ['textures', 'Texture'],
    ['programs', 'Program'],
  ]) {
    const { [`create${kind}`]: create, [`delete${kind}`]: remove } = gl;
    gl[`create${kind}`] = function () {
      gpu[field]++;
      return create.call(this);
    };
    gl[`delete${kind}`] = function (what) {
      if (what) gpu[field]--;
      return remove.call(this, what);
    };
  }
  for (const draw of ['drawElements', 'drawArrays', 'drawElementsInstanced', 'drawArraysInstanced'])
    gl[draw] = () => {};
}
