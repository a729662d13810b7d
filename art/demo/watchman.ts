/** The watchman: a cloak, a hat with a wide brim, and a lantern against the dusk. */
import type { Character } from '../../src/swf/author/Character';
import type { Movie } from '../../src/swf/author/Movie';
import { linear, radial } from '../../src/swf/author/styles';
import type { Placed, Timeline } from '../../src/swf/author/Timeline';
import { gaits } from './gaits';
import { poseAt, SHIN, THIGH, type Leg, type Pose } from './pose';

/**
 * Limbs on the far side have darker colours of their own, which keeps the legs and arms apart when
 * they cross.
 */
const TROUSERS = 0x3b3a5c;
const TROUSERS_FAR = 0x2b2a47;
const BOOTS = 0x4a2f35;
const BOOTS_FAR = 0x33222d;
const CLOAK = 0x2f6673;
const CLOAK_DARK = 0x1c3f52;
const COAT = 0x84465a;
const COAT_FAR = 0x5a3048;
const SCARF = 0xe2674a;
const HAT = 0x24304a;
const SKIN = 0xf0b995;
const BRASS = 0xd79a45;

/** Steps of the cloak and the flame. Each is rasterised once, so there are few. */
const steps = (ratio: number): number => Math.round(ratio * 12) / 12;

/** The flame of the lantern, which never stands still. */
export function flame(movie: Movie): Character {
  // Both ends of the morph come from this one function, so they have the same edges in the same
  // order and each edge has a partner to turn into.
  const tongue = (tip: number, width: number) => (pen: Parameters<Parameters<Movie['shape']>[0]>[0]) =>
    pen
      .fill(linear([0xfff6cf, 0xffc45a, 0xf0803c], [0, 3], [tip, -9]))
      .moveTo(0, 4)
      .curveTo(width, 3, width * 0.8, -2)
      .curveTo(width * 0.5, -6, tip, -10)
      .curveTo(-width * 0.4, -5, -width * 0.9, -1)
      .curveTo(-width, 3, 0, 4);
  const shape = movie.morph(tongue(-1.4, 3), tongue(1.8, 3.8));
  return movie.clip(clip => {
    const fire = clip.place(shape, { ratio: 0 });
    // The uneven order hides that the flame repeats after 12 * 2 = 24 frames. It also grows with
    // the ratio, from 0.9 to 1.1 of its height.
    for (const ratio of [0, 0.2, 0.5, 0.9, 1, 0.7, 0.8, 0.4, 0.1, 0.3, 0.6, 0.2]) {
      fire.change({ ratio, scaleY: 0.9 + ratio / 5 });
      clip.frame(2);
    }
  });
}

/**
 * The origin is the top of the handle, so the lantern hangs and turns from the hand that holds it.
 */
function lantern(movie: Movie): Character {
  const fire = flame(movie);
  const frame = movie.shape(pen =>
    pen
      .line(1.2, BRASS, { caps: 'none' })
      .moveTo(0, 0)
      .lineTo(0, 5)
      .line(null)
      .fill(BRASS)
      .polygon([-5.5, 8], [0, 3.5], [5.5, 8])
      .fill([0xffe3a0, 0.45])
      .polygon([-5, 8], [5, 8], [6.5, 22], [-6.5, 22])
      .fill(BRASS)
      .rect(-7.5, 22, 15, 2.5),
  );
  const bars = movie.shape(pen => pen.line(1.2, 0x8c5a36).moveTo(-5, 8).lineTo(-6.5, 22).moveTo(5, 8).lineTo(6.5, 22));
  const halo = movie.shape(pen =>
    pen
      .fill(
        radial(
          [
            [0xffdf98, 0.75],
            [0xffc169, 0.22],
            [0xffb45a, 0],
          ],
          [0, 0],
          34,
          { places: [0, 0.4, 1] },
        ),
      )
      .circle(0, 0, 34),
  );
  return movie.clip(clip => {
    clip.place(frame);
    // Lies between the glass and the bars, so the bars cross in front of the flame.
    clip.place(fire, { y: 17, scale: 0.95 });
    clip.place(bars);
    const light = clip.place(halo, { y: 15 });
    // This round takes 20 frames and that of the flame 24, so glow and flame are in step again
    // only after 120.
    for (const scale of [1, 1.04, 1.07, 1.03, 0.98, 0.95, 0.99, 1.02, 0.97, 0.96]) {
      light.change({ scale });
      clip.frame(2);
    }
  });
}

interface LegParts {
  thigh: Character;
  shin: Character;
  boot: Character;
}

/**
 * Each part has its joint at the origin, where it is placed and turned. The drawings use the bone
 * lengths that the pose reckons with, and the thigh goes 4 pixels past the knee so that no gap
 * opens when it bends. The sole is 6 below the ankle, as in the pose.
 */
function legParts(movie: Movie, trousers: number, boots: number): LegParts {
  return {
    thigh: movie.shape(pen =>
      pen.fill(trousers).blob([-6, -5], [6, -5], [7, 10], [4.5, THIGH + 4], [-4.5, THIGH + 4], [-6, 10]),
    ),
    shin: movie.shape(pen =>
      pen
        .fill(trousers)
        .blob([-4.6, -4], [4.6, -4], [5, 8], [3.5, SHIN], [-3.5, SHIN], [-5, 8])
        .fill(boots)
        .polygon([-4.4, 11], [4.6, 10], [3.8, SHIN + 2], [-4, SHIN + 2]),
    ),
    boot: movie.shape(pen =>
      pen
        .fill(boots)
        .moveTo(-4.2, -4)
        .curveTo(4, -5, 4.4, -1)
        .curveTo(11, 1, 12, 6)
        .lineTo(-5, 6)
        .curveTo(-6, 0, -4.2, -4),
    ),
  };
}

/**
 * The order sets the depth: the shin covers the top of the boot, and the thigh covers the top of
 * the shin.
 */
const placeLeg = (clip: Timeline, { thigh, shin, boot }: LegParts): Record<keyof Leg, Placed> => ({
  boot: clip.place(boot),
  shin: clip.place(shin),
  thigh: clip.place(thigh),
});

const moveLeg = (placed: Record<keyof Leg, Placed>, leg: Leg): void => {
  for (const part of ['boot', 'shin', 'thigh'] as const) placed[part].change(leg[part]);
};

/** One arm with its hand, hanging from the shoulder. */
const arm = (movie: Movie, sleeve: number): Character =>
  movie.shape(pen =>
    pen.fill(SKIN).circle(1, 29, 3.4).fill(sleeve).blob([-5, -4], [5, -4], [5, 12], [4.6, 28], [-3, 28], [-5, 12]),
  );

/**
 * Each fill covers those before it, so the hat has to come after the face and its band after the
 * hat.
 */
function head(movie: Movie): Character {
  return movie.shape(pen =>
    pen
      .fill(SKIN)
      .blob([-7, -13], [7, -14], [9, -5], [11, -3.5], [8, 3], [3, 6], [-7, 4])
      // Beard and brow
      .fill(0xd9d3d6)
      .moveTo(-2, -1)
      .curveTo(3, 2, 9.5, -0.5)
      .curveTo(10, 9, 3, 12)
      .curveTo(-4, 8, -2, -1)
      .fill(0x3a2a3a)
      .circle(5.4, -5.4, 1.1)
      .fill(HAT)
      .moveTo(-20, -9)
      .curveTo(-8, -6, 2, -9)
      .curveTo(14, -13, 21, -9)
      .curveTo(12, -16, 8, -17)
      .curveTo(6, -30, -4, -31)
      .curveTo(-11, -29, -10, -15)
      .curveTo(-15, -13, -20, -9)
      .fill(SCARF)
      .moveTo(-10.3, -17)
      .curveTo(0, -14, 8.2, -18.5)
      .lineTo(7.4, -22)
      .curveTo(0, -18, -10.2, -21),
  );
}

export function watchman(movie: Movie): Character {
  const near = legParts(movie, TROUSERS, BOOTS);
  const far = legParts(movie, TROUSERS_FAR, BOOTS_FAR);
  const farArm = arm(movie, COAT_FAR);
  const nearArm = arm(movie, COAT);
  const light = lantern(movie);
  const face = head(movie);
  const coat = movie.shape(pen =>
    pen
      .fill(linear([COAT, COAT_FAR], [6, -40], [-6, 14]))
      .blob([-8, -44], [8, -44], [11, -24], [9, 2], [10, 17], [-10, 17], [-9, 0], [-10, -26]),
  );
  // `back` is how far the hem is blown behind him, `hem` its height below the hips, and `up` how
  // far the cloth is lifted. One function draws both ends of the morph, so their edges match.
  const cape = (back: number, hem: number, up: number) => (pen: Parameters<Parameters<Movie['shape']>[0]>[0]) =>
    pen
      .fill(linear([CLOAK, CLOAK_DARK], [8, -40], [-back, hem]))
      .moveTo(7, -46)
      .curveTo(12, -38, 8, -30)
      .curveTo(0, -12 - up, -4, hem - 8 - up)
      .curveTo(-back / 2, hem - up / 2, -back, hem - up)
      .curveTo(-back - 3, -6 - up, -12, -32)
      .curveTo(-10, -46, 7, -46);
  // Ratio 0 is the cloak hanging down, ratio 1 the cloak blown back by a run.
  const cloakShape = movie.morph(cape(17, 36, 0), cape(43, 27, 11));
  const tail = (x: number, y: number) => (pen: Parameters<Parameters<Movie['shape']>[0]>[0]) =>
    pen
      .fill(SCARF)
      .moveTo(0, -4)
      .curveTo(x / 2, y / 2 - 8, x, y - 3)
      .lineTo(x - 3, y + 3)
      .curveTo(x / 2, y / 2 + 2, 0, 3);
  const scarfTail = movie.morph(tail(-13, 17), tail(-30, -2));
  const collar = movie.shape(pen => pen.fill(SCARF).blob([-9, -3], [0, -5.5], [9, -4], [9, 3], [0, 5], [-9, 4]));

  // The parts are placed once, from back to front, and later only changed. The lantern comes just
  // before the near arm, so that the hand covers its handle.
  return movie.clip(clip => {
    const back = clip.place(farArm);
    const farLeg = placeLeg(clip, far);
    const nearLeg = placeLeg(clip, near);
    const body = clip.place(coat);
    const cloak = clip.place(cloakShape);
    const scarf = clip.place(scarfTail);
    const top = clip.place(face);
    const neck = clip.place(collar);
    const lamp = clip.place(light, { name: 'lantern' });
    const front = clip.place(nearArm);

    /** From the upper body, which turns around the hips, to the clip. */
    const onBody = ({ body: { x = 0, y = 0, rotation = 0 } }: Pose, dx: number, dy: number) => {
      // A plain rotation with y pointing down. At 90 degrees a point 45 above the hips would land
      // 45 in front of them, so a positive lean tips him forward.
      const angle = (rotation * Math.PI) / 180;
      return {
        x: x + dx * Math.cos(angle) - dy * Math.sin(angle),
        y: y + dx * Math.sin(angle) + dy * Math.cos(angle),
      };
    };
    // The parts lie side by side in the clip, not inside the body, so each one that hangs on the
    // body has to be moved and turned along with it here.
    const show = (pose: Pose): void => {
      const lean = pose.body.rotation!;
      moveLeg(farLeg, pose.far);
      moveLeg(nearLeg, pose.near);
      body.change(pose.body);
      // Drawn around the hips like the coat, so it takes the same place and turn. A cloak of 0.08
      // becomes ratio 1 / 12.
      cloak.change({ ...pose.body, ratio: steps(pose.cloak) });
      // The head takes on only a third of the lean, so he keeps looking ahead: 13 degrees in a run
      // become 4.55.
      top.change({ ...onBody(pose, 2, -53), rotation: lean * 0.35 });
      neck.change({ ...onBody(pose, 1, -45), rotation: lean });
      // The tail of the scarf flies a little more than the cloak. The limit keeps the ratio from
      // passing 1.
      scarf.change({ ...onBody(pose, -6, -45), rotation: lean, ratio: steps(Math.min(1, pose.cloak * 1.1)) });
      back.change({ ...onBody(pose, pose.farArm.x!, pose.farArm.y!), rotation: pose.farArm.rotation! + lean });
      // The pose has already taken the lean off this arm, so adding it here leaves the arm at
      // about -52 degrees however far he leans.
      const turn = pose.nearArm.rotation! + lean;
      const shoulder = onBody(pose, pose.nearArm.x!, pose.nearArm.y!);
      front.change({ ...shoulder, rotation: turn });
      const angle = (turn * Math.PI) / 180;
      // The hand is 29 below the shoulder along the arm. At -52 degrees that puts the lantern
      // about 23 in front of the shoulder and 18 below it. The 52 in the pose of the lantern
      // cancels the turn of the arm, so it hangs nearly upright.
      lamp.change({
        x: shoulder.x - 29 * Math.sin(angle),
        y: shoulder.y + 29 * Math.cos(angle),
        rotation: turn + pose.lantern.rotation! - lean,
      });
    };
    // The gaits follow each other on one timeline in the order of the table, each under its name
    // as label: after 42 frames of standing come 22 of walking and 14 of running.
    for (const [name, gait] of Object.entries(gaits)) {
      clip.label(name);
      for (let i = 0; i < gait.frames; i++) {
        // The round stops one step short of 1, because 1 is the same pose as 0 and would show
        // twice when the gait repeats.
        show(poseAt(gait, i / gait.frames));
        clip.frame();
      }
    }
  });
}
