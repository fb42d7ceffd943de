/** Runs in a page of the browser tests. */
import * as THREE from 'three';
import { alikeTogether } from '../../src/core/picture/backdrop';
import { drawQuickly } from '../../src/core/picture/quick/quick';
import { BoardPicture } from '../../src/world/models/tv/picture';

/**
 * Width and height of both canvases, so each frame read back is 4 × 96 × 96 = 36,864 bytes.
 */
const SIDE = 96;

/**
 * Paints the left five of eight columns and leaves the other three transparent. Being lopsided,
 * the picture shows a shift of its offset, which one flat colour would hide.
 */
function painted(colour: string): THREE.CanvasTexture {
  const canvas = document.createElement('canvas');
  canvas.width = canvas.height = 8;
  const ctx = canvas.getContext('2d');
  if (ctx) ctx.fillStyle = colour;
  ctx?.fillRect(0, 0, 5, 8);
  return new THREE.CanvasTexture(canvas);
}

/**
 * Changes things in a scene one by one, and answers after which change a renderer that remembers what it
 * drew shows another picture than one that doesn't, and which changes showed nothing.
 */
export async function compareRedrawn(): Promise<{ wrong: string[]; unseen: string[] }> {
  const scene = new THREE.Scene();
  scene.fog = new THREE.Fog(0x8090a0, 2, 30);
  const sun = new THREE.DirectionalLight(0xffffff, 2);
  sun.position.set(3, 5, 4);
  sun.castShadow = true;
  const hemi = new THREE.HemisphereLight(0xffffff, 0x202040, 1);
  scene.add(sun, sun.target, hemi);
  const camera = new THREE.PerspectiveCamera(60, 1, 0.1, 100);
  camera.position.set(0, 2, 7);

  const box = new THREE.BoxGeometry();
  // The canvas is kept by itself because later changes paint on it again and turn it into a data
  // URL. The texture that painted() put around it is dropped; `red` wraps the same canvas.
  const { image: canvas } = painted('#f04020');
  const [red, blue] = [new BoardPicture(canvas), painted('#2050f0')];
  const matt = new THREE.MeshLambertMaterial({ color: 0x60c080 });
  const shiny = new THREE.MeshStandardMaterial({ color: 0xc0a060, roughness: 0.4 });
  const withPicture = new THREE.MeshBasicMaterial({ map: red });
  const alike = new THREE.MeshBasicMaterial({ map: blue, color: 0xffff80 });
  // The shader gets this very object as its uniform, so setting glow.value later reaches the
  // program without compiling it anew.
  const glow = { value: new THREE.Color(0, 0, 0.3) };
  const own = new THREE.MeshBasicMaterial({ color: 0x402000 });
  own.onBeforeCompile = (shader) => {
    shader.uniforms.uOwn = glow;
    // The glow has to be added before the opaque_fragment chunk, where three copies outgoingLight
    // into gl_FragColor; after it, the sum would not show.
    shader.fragmentShader = `uniform vec3 uOwn;\n${shader.fragmentShader.replace(
      '#include <opaque_fragment>',
      'outgoingLight += uOwn;\n#include <opaque_fragment>',
    )}`;
  };
  const add = (material: THREE.Material, x: number, y: number): THREE.Mesh => {
    // Each mesh gets its own clone, since later changes cut, reverse, replace or dispose the
    // geometry of one mesh and must leave the others alone.
    const mesh = new THREE.Mesh(box.clone(), material);
    mesh.position.set(x, y, 0);
    mesh.rotation.set(0.4, 0.5, 0);
    mesh.castShadow = mesh.receiveShadow = true;
    scene.add(mesh);
    return mesh;
  };
  const first = add(matt, -2.4, 0);
  const second = add(shiny, -0.8, 0);
  const third = add(withPicture, 0.8, 0);
  add(alike, 2.4, 0);
  const fifth = add(own, -2.4, 1.8);
  const copies = new THREE.InstancedMesh(box, new THREE.MeshLambertMaterial(), 4);
  for (let k = 0; k < 4; k++)
    copies.setMatrixAt(k, new THREE.Matrix4().makeTranslation(1.3 * k - 1, 1.9, 0));
  scene.add(copies);
  const dots = new THREE.Points(box, new THREE.PointsMaterial({ color: 0xffffff, size: 0.3 }));
  dots.position.set(2.5, 0.9, 1);
  const flock = new THREE.InstancedBufferGeometry();
  // The flock borrows the attributes and index of the box, so both geometries use the same
  // buffers. What sets it apart is instanceCount, which later drops from 1 to 0.
  flock.setAttribute('position', box.attributes.position).setIndex(box.index);
  flock.setAttribute('normal', box.attributes.normal);
  flock.instanceCount = 1;
  const feathers = new THREE.MeshLambertMaterial();
  const bird = new THREE.Mesh(flock, feathers);
  bird.position.set(-1, 0.9, 2);
  bird.scale.setScalar(0.3);
  const spark = new THREE.Sprite(new THREE.SpriteMaterial({ color: 0xffa000 }));
  spark.position.set(0.9, 0.9, 2);
  spark.scale.setScalar(0.4);
  scene.add(dots, bird, spark);
  const sides = Array.from({ length: 6 }, () => new THREE.MeshBasicMaterial({ color: 0xf0f0f0 }));
  const die = new THREE.Mesh(box.clone(), sides);
  die.position.set(1.6, 0.9, 2);
  die.scale.setScalar(0.3);
  // A box has six groups of six indices, one for each side, so 12 indices show the first two
  // sides. sides[4] is painted later, and that can be seen because the change before it restores
  // the full range.
  die.geometry.setDrawRange(0, 12);
  scene.add(die);
  const wires = new THREE.LineSegments(box, new THREE.LineBasicMaterial({ color: 0xffffff }));
  wires.position.set(-2.2, 0.9, 1.5);
  scene.add(wires);
  const paint = new THREE.ShaderMaterial({
    uniforms: { colour: { value: new THREE.Color() } },
    vertexShader: `#include <common>
#include <logdepthbuf_pars_vertex>
void main() {
  gl_Position = projectionMatrix * modelViewMatrix * vec4(position, 1.0);
  #include <logdepthbuf_vertex>
}`,
    fragmentShader: `uniform vec3 colour;
#include <logdepthbuf_pars_fragment>
void main() {
  #include <logdepthbuf_fragment>
  gl_FragColor = vec4(colour, 1.0);
}`,
  });
  // The twins share one material and so one uniform. Each writes its own colour just before it is
  // drawn, and uniformsNeedUpdate makes three send it again although the material is the same as
  // in the draw before.
  const twins = [0xff3020, 0x20ff60].map((colour, k) => {
    const twin = Object.assign(new THREE.Mesh(box, paint), { userData: { colour } });
    twin.position.set(0.2 * k - 0.2, 0.9, 2);
    twin.scale.setScalar(0.15);
    twin.onBeforeRender = () => {
      paint.uniforms.colour.value.set(twin.userData.colour);
      paint.uniformsNeedUpdate = true;
    };
    return twin;
  });
  scene.add(...twins);
  let signal = 0xff0000;
  // The colour is set during drawing, so the material says nothing of a new `signal` until it is
  // the bird's turn.
  bird.onBeforeRender = () => feathers.color.set(signal);
  const velvet = new THREE.MeshPhysicalMaterial({
    color: 0x802020,
    roughness: 0.3,
    sheen: 0.5,
    sheenColor: 0xffffff,
    normalMap: painted('#c0c0ff'),
  });
  const ball = new THREE.Mesh(new THREE.SphereGeometry(0.4), velvet);
  ball.position.set(0.9, -0.5, 2.5);
  scene.add(ball);
  const ground = new THREE.Mesh(new THREE.PlaneGeometry(20, 20).rotateX(-Math.PI / 2), matt);
  ground.position.y = -1;
  ground.receiveShadow = true;
  scene.add(ground);

  const target = new THREE.WebGLRenderTarget(32, 32);
  // Shares the box and `matt` with the main scene, so drawing it in between uses the same buffers
  // and material.
  const other = new THREE.Scene().add(new THREE.Mesh(box, matt));
  const arriving = new Image();
  // The changes run in the order written here and nothing is reset in between, so each builds on
  // the ones before. They get both renderers, for settings that live there and not in the scene.
  const changes: Record<string, (r: THREE.WebGLRenderer[]) => unknown> = {
    'the camera moves': () => camera.position.set(0.5, 2.2, 6.5),
    'it sees less far': () => {
      camera.far = 8;
      camera.updateProjectionMatrix();
      // One goes the long way, among those that don't.
      shiny.needsUpdate = true;
    },
    'a thing moves': () => first.position.set(-2, -0.3, 0.5),
    'a colour changes': () => shiny.color.set(0x3050e0),
    'a surface gets rough': () => (shiny.roughness = 1),
    'something glows': () => shiny.emissive.set(0x601030),
    'it glows more': () => (shiny.emissiveIntensity = 3),
    'velvet shines more': () => (velvet.sheen = 1),
    'its pile lies otherwise': () => velvet.normalScale.set(-1, 0.2),
    'it bends light more': () => (velvet.ior = 2.3),
    'a picture is painted anew': () => {
      const it = canvas.getContext('2d');
      if (it) it.fillStyle = '#30e030';
      it?.fillRect(0, 0, 8, 5);
      red.needsUpdate = true;
    },
    'its next picture comes as bytes': () => {
      // Byte k becomes 3k, and each fourth byte, the alpha, 255. The clamped array caps what is
      // too large: k = 84 gives 252, while k = 88 would give 264 and becomes 255.
      const data = new Uint8ClampedArray(4 * 8 * 8).map((_, k) => (k % 4 === 3 ? 255 : 3 * k));
      red.show({ data, width: 8, height: 8 });
    },
    'a picture moves': () => blue.offset.set(0.3, 0),
    'another picture takes its place': () => (withPicture.map = painted('#e0e020')),
    'a picture is on its way': async () => {
      const answer = await fetch(canvas.toDataURL());
      arriving.src = URL.createObjectURL(await answer.blob());
      // The texture asks for its upload while the image may still be loading. The next change just
      // waits for the decoding and touches nothing else, so each renderer has to notice the
      // arrival by itself.
      withPicture.map = new THREE.Texture(arriving);
      withPicture.map.needsUpdate = true;
    },
    'it arrives': () => arriving.decode(),
    'a value of its own changes': () => glow.value.set(0.7, 0, 0.2),
    'a copy moves': () => {
      copies.setMatrixAt(1, new THREE.Matrix4().makeTranslation(0.3, 2.4, 0.6));
      copies.instanceMatrix.needsUpdate = true;
    },
    'copies get colours': () => copies.setColorAt(0, new THREE.Color(1, 0.2, 0)),
    'there are fewer copies': () => (copies.count = 2),
    'points grow': () => (dots.material.size = 0.6),
    'a thing changes as it is drawn': () => (signal = 0x0000ff),
    'lines get another colour': () => wires.material.color.set(0xff00ff),
    'a spark turns': () => (spark.material.rotation = 0.6),
    'it hangs beside its place': () => spark.center.set(0.9, 0.2),
    'the rest of a die shows': () => die.geometry.setDrawRange(0, Infinity),
    'one of its sides is painted': () => sides[4].color.set(0x4010c0),
    'twins of one material change colours': () => {
      twins[0].userData.colour = 0x2040ff;
    },
    'a flock is gone': () => (flock.instanceCount = 0),
    'part of a shape is drawn': () => second.geometry.setDrawRange(6, 18),
    'its triangles change': () => {
      // Reversing the index flips the winding of each triangle and also changes which are drawn:
      // the range of 18 from 6, set just before, held the old entries 6 to 23 and now holds 12 to
      // 29.
      second.geometry.index?.array.reverse();
      if (second.geometry.index) second.geometry.index.needsUpdate = true;
    },
    'its corners are replaced': () => {
      // A new attribute object takes the old name, with the depth pressed from ±0.5 to ±0.15.
      const flat = third.geometry.attributes.position.clone();
      for (let i = 0; i < flat.count; i++) flat.setZ(i, 0.3 * flat.getZ(i));
      third.geometry.setAttribute('position', flat);
    },
    'another shape takes its place': () => {
      // This geometry is a clone, so disposing of it takes no buffers from another mesh.
      first.geometry.dispose();
      first.geometry = new THREE.ConeGeometry(0.7, 1.2, 5);
    },
    'another material takes its place': () => (fifth.material = shiny),
    'it is mirrored': () => first.scale.set(-1, 1, 1),
    'it lies in no shadow': () => (ground.receiveShadow = false),
    'the sun throws no shadows': () => (sun.castShadow = false),
    'it throws them again': () => (sun.castShadow = true),
    'the sun sets': () => sun.color.set(0xff7030),
    'mist comes up': () => {
      if (scene.fog instanceof THREE.Fog) scene.fog.far = 12;
    },
    'the picture gets darker': (all) => {
      for (const r of all) r.toneMappingExposure = 0.5;
    },
    'it becomes glass': () =>
      Object.assign(shiny, { transparent: true, opacity: 0.4, needsUpdate: true }),
    'another scene is drawn between': (all) => {
      for (const r of all) {
        r.setRenderTarget(target);
        r.render(other, camera);
        r.setRenderTarget(null);
      }
      // Drawing the other scene leaves this one as it was; without this step the change would be
      // listed as unseen.
      first.position.x += 0.4;
    },
    'textures are thrown away': () => {
      // `red` has been on no material since `withPicture` got another map. It is disposed of and
      // then used again, so it has to be uploaded afresh.
      blue.dispose();
      red.dispose();
      alike.map = red;
    },
  };

  // The plain renderer comes first and the remembering one second. The loop below tells them apart
  // by that order.
  const renderers = [false, true].map((remembers) => {
    const r = new THREE.WebGLRenderer({
      preserveDrawingBuffer: true,
      logarithmicDepthBuffer: true,
    });
    r.setSize(SIDE, SIDE, false);
    r.shadowMap.enabled = true;
    r.toneMapping = THREE.ACESFilmicToneMapping;
    // Where things touch, the one that was drawn last shows.
    r.setOpaqueSort(alikeTogether);
    if (remembers) drawQuickly(r, scene, { sun, hemi });
    return r;
  });
  const pictureOf = (r: THREE.WebGLRenderer): Uint8Array => {
    r.render(scene, camera);
    const gl = r.getContext();
    const pixels = new Uint8Array(4 * SIDE * SIDE);
    gl.readPixels(0, 0, SIDE, SIDE, gl.RGBA, gl.UNSIGNED_BYTE, pixels);
    return pixels;
  };
  // There is no tolerance: a single byte that is off by one makes another picture.
  const differ = (a: Uint8Array, b: Uint8Array): boolean => a.some((v, k) => v !== b[k]);

  const wrong: string[] = [];
  const unseen: string[] = [];
  // Three frames each come before the first one that counts, so the work of a first frame is done
  // and the second renderer has something to remember.
  for (let k = 0; k < 3; k++) renderers.forEach(pictureOf);
  let before = pictureOf(renderers[0]);
  for (const [name, change] of Object.entries(changes)) {
    // Some changes fetch or decode; without waiting, the frames would be compared too early.
    await change(renderers);
    const [plain, quick] = renderers.map(pictureOf);
    // The second renderer draws once more with nothing changed, which catches a picture that is
    // right at first and wrong one frame later. That extra frame is skipped when the first already
    // differs.
    if (differ(plain, quick) || differ(plain, pictureOf(renderers[1]))) wrong.push(name);
    if (!differ(plain, before)) unseen.push(name);
    // The next change is measured against this frame, not against the scene as it began.
    before = plain;
  }
  for (const r of renderers) {
    const lose = r.getContext().getExtension('WEBGL_lose_context');
    // Has to be called before the context is lost or restored, or the event could pass with nobody
    // listening.
    const heard = (event: string) =>
      new Promise((go) => r.domElement.addEventListener(event, go, { once: true }));
    const lost = heard('webglcontextlost');
    lose?.loseContext();
    await lost;
    // Leaves time to deal with the loss before the context is asked back.
    await new Promise((go) => setTimeout(go, 100));
    const back = heard('webglcontextrestored');
    lose?.restoreContext();
    await back;
  }
  for (let k = 0; k < 3; k++) {
    const [plain, quick] = renderers.map(pictureOf);
    // The scene did not change, so the frames must also equal the last one from before the loss.
    // The name can be listed up to three times, once for each round.
    if (differ(plain, quick) || differ(plain, before)) wrong.push('the card comes back');
  }
  return { wrong, unseen };
}
