/** Texts of the country roads: the Dutch source text, then English, German and Spanish. */
export const ROUTE_TEXTS: Readonly<Record<string, readonly [en: string, de: string, es: string]>> =
  {
    'Baja Pueblo': ['Baja Pueblo', 'Baja Pueblo', 'Baja Pueblo'],
    'Door de Mexicaanse woestijn: een dorp met kleurrijke huisjes, een witte kerk en marktkramen, cactussen en rode rotsen.':
      [
        'Through the Mexican desert: a village of colourful houses, a white church and market stalls, cacti and red rocks.',
        'Durch die mexikanische Wüste: ein Dorf mit bunten Häusern, einer weißen Kirche und Marktständen, Kakteen und rote Felsen.',
        'Por el desierto mexicano: un pueblo de casas de colores, una iglesia blanca y puestos de mercado, cactus y rocas rojas.',
      ],
    'STAD · MEXICO · WOESTIJN': [
      'CITY · MEXICO · DESERT',
      'STADT · MEXIKO · WÜSTE',
      'CIUDAD · MÉXICO · DESIERTO',
    ],
    Boerenland: ['Farmland', 'Bauernland', 'Tierra de granjas'],
    "Over smalle polderwegen langs akkers, rode schuren, silo's, koeien en windmolens. Pas op voor de haakse bochten!":
      [
        'Along narrow polder roads past fields, red barns, silos, cows and windmills. Mind the right-angled corners!',
        'Über schmale Polderstraßen vorbei an Feldern, roten Scheunen, Silos, Kühen und Windmühlen. Vorsicht vor den rechtwinkligen Kurven!',
        'Por estrechas carreteras de pólder entre campos, graneros rojos, silos, vacas y molinos. ¡Cuidado con las curvas en ángulo recto!',
      ],
    'STAD · PLATTELAND · POLDER': [
      'CITY · COUNTRYSIDE · POLDER',
      'STADT · LANDLEBEN · POLDER',
      'CIUDAD · CAMPO · PÓLDER',
    ],
    Kustweg: ['Coast Road', 'Küstenstraße', 'Carretera de la costa'],
    'Een slingerende kustweg bij zonsondergang, langs de zee, strandhuisjes, een vuurtoren en hoge kliffen.':
      [
        'A winding coast road at sunset, along the sea, beach huts, a lighthouse and high cliffs.',
        'Eine kurvige Küstenstraße bei Sonnenuntergang, entlang am Meer, an Strandhütten, einem Leuchtturm und hohen Klippen.',
        'Una sinuosa carretera costera al atardecer, junto al mar, casetas de playa, un faro y altos acantilados.',
      ],
    'STAD · KUST · ZONSONDERGANG': [
      'CITY · COAST · SUNSET',
      'STADT · KÜSTE · SONNENUNTERGANG',
      'CIUDAD · COSTA · ATARDECER',
    ],
    'Nieuw flitsrecord!': ['New speed record!', 'Neuer Blitzrekord!', '¡Nuevo récord de radar!'],
    'meer driften!': ['drift more!', 'mehr driften!', '¡derrapa más!'],
  };
