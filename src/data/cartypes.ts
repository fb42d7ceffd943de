/** The four bars of the car picker, 0..1. */
export interface CarBars {
  /** top speed */
  snelheid: number;
  /** acceleration */
  sprint: number;
  /** cornering */
  grip: number;
  /** on grass */
  offroad: number;
}

/** One car type. Later tables add types of their own as changed copies. */
export interface CarType {
  naam: string;
  /** one sentence for the menus, translated when shown */
  kort: string;
  /** factors on the base car's top speed, drive, grip and braking */
  top: number;
  accel: number;
  grip: number;
  brake: number;
  /** speed lost on grass; larger is worse */
  offroad: number;
  /** weight in collisions */
  massa: number;
  /** metres; a race measures the built model instead */
  lengte: number;
  breedte: number;
  bars: CarBars;
}

const GT: CarType = {
  naam: 'GT',
  kort: 'Zwaar en stabiel, wint elke duw. De allrounder.',
  top: 1.0,
  accel: 0.95,
  grip: 1.03,
  brake: 1.06,
  offroad: 1.0,
  massa: 1.35,
  lengte: 4.7,
  breedte: 2.1,
  bars: { snelheid: 0.82, sprint: 0.7, grip: 0.8, offroad: 0.6 },
};

/** A car that drives as the GT; what sets it apart are its looks and its tuning. */
const alsGt = (naam: string, kort = ''): CarType => ({ ...GT, naam, kort, bars: { ...GT.bars } });

export const CAR_TYPES: Record<string, CarType> = {
  formule: {
    naam: 'Formule',
    kort: 'Hoogste topsnelheid en scherp door de bocht. Gras is funest.',
    top: 1.02,
    accel: 0.96,
    grip: 1.02,
    brake: 1.12,
    offroad: 1.35,
    massa: 0.9,
    lengte: 4.6,
    breedte: 2.2,
    bars: { snelheid: 0.9, sprint: 0.62, grip: 0.82, offroad: 0.3 },
  },
  rally: {
    naam: 'Rally',
    kort: 'Trekt het hardst op en heeft het minst last van gras.',
    top: 0.97,
    accel: 1.2,
    grip: 1.03,
    brake: 1.05,
    offroad: 0.55,
    massa: 1.0,
    lengte: 4.0,
    breedte: 2.0,
    bars: { snelheid: 0.7, sprint: 0.95, grip: 0.82, offroad: 0.95 },
  },
  gt: GT,
  hyper: {
    ...alsGt(
      'Hyper',
      'Supercar uit de Mervald-garage. Rijdt precies als de GT: in de prijzenklasse telt alleen het uiterlijk.',
    ),
    lengte: 4.8,
    breedte: 2.15,
  },
  vulcano: alsGt('Vulcano'),
  furia: alsGt('Furia'),
  elektra: alsGt('Elektra'),
  retro: alsGt('Retro 66'),
  audax: alsGt('Vortex Tourer'),
  bavaro: alsGt('Corsair Strike'),
  brute: alsGt('G-Brute 6x6'),
  skyrunner: alsGt('Skyrunner RZ'),
  trail: alsGt('Trailmaster TX-4'),
  stallion: alsGt('Stallion Thunder'),
  volks: alsGt('Rapido Turbo'),
  tokai: alsGt('Tokai Hachi'),
  divez: alsGt('Divez'),
  devavi: {
    ...alsGt('Grimmox 868'),
    top: 1,
    accel: 0.96,
    grip: 1.04,
    brake: 1.07,
    bars: { snelheid: 0.92, sprint: 0.86, grip: 0.84, offroad: 0.55 },
  },
};
