/** Tuning texts: the Dutch source text, then English, German and Spanish. */
export const TN_TAAL: Readonly<Record<string, readonly [en: string, de: string, es: string]>> = {
  // groups
  Vermogen: ['Power', 'Leistung', 'Potencia'],
  Weggedrag: ['Handling', 'Fahrverhalten', 'Manejo'],
  'Gewicht en aero': ['Weight and aero', 'Gewicht und Aero', 'Peso y aerodinámica'],

  // parts; Turbo, Nitro, Banden and Remmen are words of the whole game
  Motortuning: ['Engine tuning', 'Motortuning', 'Puesta a punto del motor'],
  Uitlaat: ['Exhaust', 'Auspuff', 'Escape'],
  Computerchip: ['ECU chip', 'Steuerchip', 'Centralita'],
  Versnellingsbak: ['Gearbox', 'Getriebe', 'Caja de cambios'],
  Ophanging: ['Suspension', 'Fahrwerk', 'Suspensión'],
  Sperdifferentieel: ['Limited-slip diff', 'Sperrdifferenzial', 'Diferencial autoblocante'],
  Aerodynamica: ['Aerodynamics', 'Aerodynamik', 'Aerodinámica'],
  Gewicht: ['Weight', 'Gewicht', 'Peso'],

  // what a part does
  'meer pk: topsnelheid en optrekken': [
    'more hp: top speed and acceleration',
    'mehr PS: Höchstgeschwindigkeit und Beschleunigung',
    'más CV: velocidad punta y aceleración',
  ],
  'veel extra pk, de hoogste stap heeft turbo-lag': [
    'lots of extra hp, the top stage has turbo lag',
    'viele zusätzliche PS, die höchste Stufe hat ein Turboloch',
    'muchos CV extra, la última etapa tiene retardo del turbo',
  ],
  'een beetje pk en een ander geluid': [
    'a little hp and a different sound',
    'ein paar PS und ein anderer Klang',
    'algunos CV y otro sonido',
  ],
  'pk uit je motorcomputer': [
    'hp from your engine computer',
    'PS aus dem Motorsteuergerät',
    'CV desde la centralita del motor',
  ],
  'sneller optrekken': ['quicker acceleration', 'schnellere Beschleunigung', 'acelera más rápido'],
  'langere, sterkere of een extra boost': [
    'a longer, a stronger or one more boost',
    'längerer, stärkerer oder ein zusätzlicher Boost',
    'un turbo más largo, más fuerte o uno extra',
  ],
  'grip in de bochten (slicks zijn slecht in de regen)': [
    'grip in the corners (slicks are poor in the rain)',
    'Grip in den Kurven (Slicks sind schlecht bei Regen)',
    'agarre en las curvas (los slicks van mal con lluvia)',
  ],
  'korter remmen': ['shorter braking', 'kürzer bremsen', 'frenar en menos metros'],
  'grip in de bochten en rustiger over de kerbs': [
    'grip in the corners and calmer over the kerbs',
    'Grip in den Kurven und ruhiger über die Randsteine',
    'agarre en las curvas y más calma sobre los pianos',
  ],
  'makkelijker driften en sneller de bocht uit': [
    'easier drifting and faster out of the corner',
    'leichter driften und schneller aus der Kurve',
    'derrapar más fácil y salir antes de la curva',
  ],
  'lichter: sneller optrekken, korter remmen, meer grip': [
    'lighter: quicker acceleration, shorter braking, more grip',
    'leichter: schneller beschleunigen, kürzer bremsen, mehr Grip',
    'más ligero: acelera antes, frena antes, más agarre',
  ],
  'meer grip bij hoge snelheid, iets lagere topsnelheid': [
    'more grip at high speed, a slightly lower top speed',
    'mehr Grip bei hohem Tempo, etwas weniger Höchstgeschwindigkeit',
    'más agarre a alta velocidad, algo menos de velocidad punta',
  ],

  // stages
  Sport: ['Sport', 'Sport', 'Deportivo'],
  Club: ['Club', 'Club', 'Club'],
  Race: ['Race', 'Rennen', 'Competición'],
  Pro: ['Pro', 'Profi', 'Pro'],
  Hel: ['Hell', 'Hölle', 'Infierno'],
  'Lage toeren': ['Low revs', 'Niedrige Drehzahl', 'Bajas vueltas'],
  Midden: ['Mid range', 'Mittlere Drehzahl', 'Medias vueltas'],
  Hoog: ['High revs', 'Hohe Drehzahl', 'Altas vueltas'],
  'Semi-race': ['Semi-race', 'Semi-Rennen', 'Semicompetición'],
  'Titanium race': ['Titanium race', 'Titan-Rennauspuff', 'Titanio de competición'],
  'Korte sportbak': ['Close-ratio sports box', 'Kurzes Sportgetriebe', 'Caja deportiva corta'],
  'Sequentiële racebak': [
    'Sequential race box',
    'Sequenzielles Renngetriebe',
    'Caja secuencial de competición',
  ],
  'Volledig instelbaar': ['Fully adjustable', 'Voll einstellbar', 'Totalmente ajustable'],
  'Langere boost': ['Longer boost', 'Längerer Boost', 'Turbo más largo'],
  'Sterkere boost': ['Stronger boost', 'Stärkerer Boost', 'Turbo más fuerte'],
  'Extra lading': ['Extra charge', 'Zusätzliche Ladung', 'Carga extra'],
  'Semi-slick': ['Semi-slick', 'Semi-Slick', 'Semi-slick'],
  Raceslick: ['Race slick', 'Renn-Slick', 'Slick de competición'],
  Sportblokken: ['Sports pads', 'Sportbeläge', 'Pastillas deportivas'],
  Remkit: ['Brake kit', 'Bremsenkit', 'Kit de frenos'],
  Keramisch: ['Ceramic', 'Keramik', 'Cerámicos'],
  Verstelbaar: ['Adjustable', 'Verstellbar', 'Ajustable'],
  'Carbon delen': ['Carbon parts', 'Carbonteile', 'Piezas de carbono'],
  Spoiler: ['Spoiler', 'Spoiler', 'Alerón'],
  'Diffuser en splitter': ['Diffuser and splitter', 'Diffusor und Splitter', 'Difusor y splitter'],

  // effects
  optrekken: ['acceleration', 'Beschleunigung', 'aceleración'],
  bochtgrip: ['cornering grip', 'Kurvengrip', 'agarre en curva'],
  remweg: ['braking distance', 'Bremsweg', 'distancia de frenado'],
  regen: ['rain', 'Regen', 'lluvia'],
  'boost langer': ['boost longer', 'Boost länger', 'turbo más largo'],
  'boost sterker': ['boost stronger', 'Boost stärker', 'turbo más fuerte'],
  'boost extra': ['extra boost', 'Boost extra', 'turbo extra'],
  'makkelijker driften': ['easier drifting', 'leichter driften', 'derrapar más fácil'],
  'sneller de bocht uit': [
    'faster corner exit',
    'schneller aus der Kurve',
    'salida de curva más rápida',
  ],
  'grip bij hoge snelheid': [
    'grip at high speed',
    'Grip bei hohem Tempo',
    'agarre a alta velocidad',
  ],
  topsnelheid: ['top speed', 'Höchstgeschwindigkeit', 'velocidad punta'],
  'turbo-lag onder 80 km/u': [
    'turbo lag below 80 km/h',
    'Turboloch unter 80 km/h',
    'retardo del turbo por debajo de 80 km/h',
  ],
  'knalt bij gas los': [
    'pops when you lift off',
    'knallt beim Gaswegnehmen',
    'petardea al soltar el gas',
  ],
  'rustiger over de kerbs': [
    'calmer over the kerbs',
    'ruhiger über die Randsteine',
    'más calma sobre los pianos',
  ],

  // locks
  'Vanaf rang Amateur of niveau Medium': [
    'From rank Amateur or level Medium',
    'Ab Rang Amateur oder Stufe Medium',
    'Desde rango Aficionado o nivel Medium',
  ],
  'Vanaf rang Clubracer en niveau Hard': [
    'From rank Club Racer and level Hard',
    'Ab Rang Clubfahrer und Stufe Hard',
    'Desde rango Piloto de club y nivel Hard',
  ],
  'Vanaf rang Pro en een zege op Prof': [
    'From rank Pro and a win on Prof',
    'Ab Rang Profi und einem Sieg auf Prof',
    'Desde rango Profesional y una victoria en Prof',
  ],

  // the workshop
  Aanbevolen: ['Recommended', 'Empfohlen', 'Recomendado'],
  'Aanbevolen voor ': ['Recommended for ', 'Empfohlen für ', 'Recomendado para '],
  'Tuning voor de ': ['Tuning for the ', 'Tuning für den ', 'Preparación del '],
  'Elke auto heeft zijn eigen onderdelen.': [
    'Every car has its own parts.',
    'Jedes Auto hat seine eigenen Teile.',
    'Cada coche tiene sus propias piezas.',
  ],
  'Telt in alle races. Op stuntbanen rijdt iedereen gelijk.': [
    'Counts in all races. On stunt tracks everyone is equal.',
    'Zählt in allen Rennen. Auf Stuntstrecken fahren alle gleich.',
    'Cuenta en todas las carreras. En las pistas de acrobacias todos van igual.',
  ],
  gekocht: ['bought', 'gekauft', 'comprado'],
  'Alles gekocht!': ['All bought!', 'Alles gekauft!', '¡Todo comprado!'],
  Standaard: ['Stock', 'Serie', 'De serie'],
  'Jouw auto': ['Your car', 'Dein Auto', 'Tu coche'],

  // rewards and trophies
  Podiumbonus: ['Podium bonus', 'Podiumsbonus', 'Bonus de podio'],
  'eerste keer zo hoog op dit niveau': [
    'first time this high at this level',
    'zum ersten Mal so weit vorn auf dieser Stufe',
    'primera vez tan arriba en este nivel',
  ],
  Winreeks: ['Winning streak', 'Siegesserie', 'Racha de victorias'],
  '3 keer op rij gewonnen': ['3 wins in a row', '3 Siege in Folge', '3 victorias seguidas'],
  'Bouw een auto op tot ': [
    'Build a car up to ',
    'Baue ein Auto auf bis ',
    'Mejora un coche hasta ',
  ],
  Monster: ['Monster', 'Monster', 'Monstruo'],
};

/** Short part names: Dutch, English, German, Spanish. */
export const TN_KORT: Readonly<
  Record<string, readonly [nl: string, en: string, de: string, es: string]>
> = {
  motor: ['Motor', 'Engine', 'Motor', 'Motor'],
  turbo: ['Turbo', 'Turbo', 'Turbo', 'Turbo'],
  uitlaat: ['Uitlaat', 'Exhaust', 'Auspuff', 'Escape'],
  chip: ['Chip', 'ECU', 'Chip', 'Chip'],
  bak: ['Bak', 'Gears', 'Getriebe', 'Caja'],
  nitro: ['Nitro', 'Nitro', 'Nitro', 'Nitro'],
  banden: ['Banden', 'Tyres', 'Reifen', 'Ruedas'],
  remmen: ['Remmen', 'Brakes', 'Bremsen', 'Frenos'],
  vering: ['Vering', 'Springs', 'Fahrwerk', 'Muelles'],
  lsd: ['Sper', 'LSD', 'Sperre', 'LSD'],
  gewicht: ['Gewicht', 'Weight', 'Gewicht', 'Peso'],
  aero: ['Aero', 'Aero', 'Aero', 'Aero'],
};
