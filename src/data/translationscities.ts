/** Texts of the cities: the Dutch source text, then English, German and Spanish. */
export const CITY_TEXTS: Readonly<Record<string, readonly [en: string, de: string, es: string]>> = {
  'New York': ['New York', 'New York', 'Nueva York'],
  Tokio: ['Tokyo', 'Tokio', 'Tokio'],
  Amsterdam: ['Amsterdam', 'Amsterdam', 'Ámsterdam'],
  'Los Angeles': ['Los Angeles', 'Los Angeles', 'Los Ángeles'],
  Dubai: ['Dubai', 'Dubai', 'Dubái'],
  'Rio de Janeiro': ['Rio de Janeiro', 'Rio de Janeiro', 'Río de Janeiro'],
  'STAD · NEW YORK · NACHT': [
    'CITY · NEW YORK · NIGHT',
    'STADT · NEW YORK · NACHT',
    'CIUDAD · NUEVA YORK · NOCHE',
  ],
  'Midden in de nacht door Manhattan: lange avenues tussen wolkenkrabbers, bakstenen blokken met watertorens en overal licht achter de ramen.':
    [
      'Through Manhattan at night: long avenues between skyscrapers, brick blocks with water towers and lights in every window.',
      'Nachts durch Manhattan: lange Avenues zwischen Wolkenkratzern, Backsteinblöcke mit Wassertürmen und Licht in allen Fenstern.',
      'Manhattan de noche: largas avenidas entre rascacielos, bloques de ladrillo con depósitos de agua y luz en cada ventana.',
    ],
  'STAD · TOKIO · NEON': ['CITY · TOKYO · NEON', 'STADT · TOKIO · NEON', 'CIUDAD · TOKIO · NEÓN'],
  'Neon, neon en nog eens neon: smalle straten tussen hoge torens met lichtreclames, snelle knikken en een lang recht stuk naar de finish.':
    [
      'Neon everywhere: narrow streets between tall towers covered in signs, quick kinks and a long straight to the finish.',
      'Neon überall: enge Straßen zwischen hohen Türmen voller Leuchtreklame, schnelle Knicke und eine lange Gerade zum Ziel.',
      'Neón por todas partes: calles estrechas entre torres llenas de letreros, curvas rápidas y una larga recta hasta la meta.',
    ],
  'STAD · AMSTERDAM · GRACHTEN': [
    'CITY · AMSTERDAM · CANALS',
    'STADT · AMSTERDAM · GRACHTEN',
    'CIUDAD · ÁMSTERDAM · CANALES',
  ],
  'Langs de grachten: smalle grachtenpanden met trapgevels, bomen langs het water en krappe haakse bochten door de oude binnenstad.':
    [
      'Along the canals: narrow canal houses with stepped gables, trees by the water and tight right-angle turns through the old town.',
      'Entlang der Grachten: schmale Grachtenhäuser mit Treppengiebeln, Bäume am Wasser und enge rechtwinklige Kurven durch die Altstadt.',
      'Junto a los canales: casas estrechas con frontones escalonados, árboles junto al agua y curvas cerradas por el casco antiguo.',
    ],
  'STAD · LOS ANGELES · ZONSONDERGANG': [
    'CITY · LOS ANGELES · SUNSET',
    'STADT · LOS ANGELES · SONNENUNTERGANG',
    'CIUDAD · LOS ÁNGELES · ATARDECER',
  ],
  'Zonsondergang in LA: brede boulevards met torenhoge palmen, lage pastelkleurige huizen en in de verte de torens van downtown.':
    [
      'Sunset in LA: wide boulevards with towering palms, low pastel buildings and the downtown towers in the distance.',
      'Sonnenuntergang in LA: breite Boulevards mit riesigen Palmen, niedrige Pastellhäuser und in der Ferne die Türme von Downtown.',
      'Atardecer en LA: amplios bulevares con palmeras altísimas, casas bajas de colores pastel y las torres del centro a lo lejos.',
    ],
  'STAD · DUBAI · WOESTIJN': [
    'CITY · DUBAI · DESERT',
    'STADT · DUBAI · WÜSTE',
    'CIUDAD · DUBÁI · DESIERTO',
  ],
  'Supersnel tussen glazen wolkenkrabbers in de woestijnzon, met de hoogste toren van de wereld recht voor je neus.':
    [
      'Flat out between glass skyscrapers in the desert sun, with the tallest tower in the world right in front of you.',
      'Vollgas zwischen gläsernen Wolkenkratzern in der Wüstensonne, mit dem höchsten Turm der Welt direkt vor dir.',
      'A fondo entre rascacielos de cristal bajo el sol del desierto, con la torre más alta del mundo justo delante.',
    ],
  'STAD · RIO · STRAND EN BERGEN': [
    'CITY · RIO · BEACH AND MOUNTAINS',
    'STADT · RIO · STRAND UND BERGE',
    'CIUDAD · RÍO · PLAYA Y MONTAÑAS',
  ],
  'Tussen kleurrijke huizen door, langs het strand en de zee, met de groene suikerbroodbergen en de favela tegen de heuvel.':
    [
      'Through colourful streets, along the beach and the sea, with green sugarloaf mountains and the favela on the hill.',
      'Durch bunte Straßen, am Strand und Meer entlang, mit grünen Zuckerhut-Bergen und der Favela am Hang.',
      'Entre casas de colores, junto a la playa y el mar, con montañas verdes y la favela en la colina.',
    ],
};
