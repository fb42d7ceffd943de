/** Texts of the stunt tracks: the Dutch source text, then English, German and Spanish. */
export const STUNT_TEXTS: Readonly<Record<string, readonly [en: string, de: string, es: string]>> =
  {
    // ---- tracks ----
    Startschans: ['Launch Ramp', 'Startschanze', 'Rampa de salida'],
    Turboboulevard: ['Turbo Boulevard', 'Turboboulevard', 'Bulevar Turbo'],
    IJspaleis: ['Ice Palace', 'Eispalast', 'Palacio de Hielo'],
    Achtbaan: ['Roller Coaster', 'Achterbahn', 'Montaña Rusa'],
    'Dubbele Sprong': ['Double Jump', 'Doppelsprung', 'Doble Salto'],
    Spaghetti: ['Spaghetti', 'Spaghetti', 'Espagueti'],
    Hemelweg: ['Sky Road', 'Himmelsweg', 'Camino del Cielo'],
    Chaos: ['Chaos', 'Chaos', 'Caos'],
    Superturbo: ['Super Turbo', 'Superturbo', 'Superturbo'],
    Meesterproef: ['Master Trial', 'Meisterprüfung', 'Prueba Maestra'],

    'Je eerste looping, kurkentrekker en wallride, en een schans om af te sluiten. Zonder muren val je zo van de baan.':
      [
        'Your first loop, corkscrew and wall ride, and a ramp to finish with. Without walls you are off the track in no time.',
        'Dein erster Looping, Korkenzieher und Wallride und zum Schluss eine Schanze. Ohne Mauern fällst du schnell von der Bahn.',
        'Tu primer looping, sacacorchos y wallride, y una rampa para terminar. Sin muros te caes enseguida de la pista.',
      ],
    'Twee loopings achter elkaar, hoepels vol turbo en een bocht die als een muur omhoog staat.': [
      'Two loops in a row, hoops full of turbo and a bend that stands up like a wall.',
      'Zwei Loopings hintereinander, Reifen voller Turbo und eine Kurve, die wie eine Wand steht.',
      'Dos loopings seguidos, aros llenos de turbo y una curva que se levanta como un muro.',
    ],
    'Spiegelglad ijs voor de bochten, de ene kurkentrekker na de andere en een smalle brug. Rem op tijd!':
      [
        'Ice like a mirror before the corners, one corkscrew after another and a narrow bridge. Brake in time!',
        'Spiegelglattes Eis vor den Kurven, ein Korkenzieher nach dem anderen und eine schmale Brücke. Brems rechtzeitig!',
        'Hielo como un espejo antes de las curvas, un sacacorchos tras otro y un puente estrecho. ¡Frena a tiempo!',
      ],
    'Steil omhoog, recht naar beneden en dan de hoogste loopings in. Je maag komt later aan.': [
      'Steeply up, straight down and into the tallest loops. Your stomach arrives later.',
      'Steil hinauf, senkrecht hinunter und dann in die höchsten Loopings. Dein Magen kommt später an.',
      'Cuesta arriba, en picado hacia abajo y a los loopings más altos. Tu estómago llega más tarde.',
    ],
    'Elke schans heeft een tweede achter zich. Land recht, anders haal je de volgende niet.': [
      'Every ramp has a second one behind it. Land straight or you will miss the next.',
      'Hinter jeder Schanze wartet eine zweite. Lande gerade, sonst schaffst du die nächste nicht.',
      'Detrás de cada rampa hay otra. Aterriza recto o no llegarás a la siguiente.',
    ],
    'Een knoop van asfalt: de weg duikt telkens onder zichzelf door. Weet jij nog waar je bent?': [
      'A knot of tarmac: the road keeps diving under itself. Do you still know where you are?',
      'Ein Knoten aus Asphalt: Die Straße taucht immer wieder unter sich selbst hindurch. Weißt du noch, wo du bist?',
      'Un nudo de asfalto: la carretera pasa una y otra vez por debajo de sí misma. ¿Aún sabes dónde estás?',
    ],
    'Tientallen meters boven de grond over smalle bruggen zonder randen. Niet naar beneden kijken.':
      [
        'High above the ground over narrow bridges without edges. Don’t look down.',
        'Hoch über dem Boden auf schmalen Brücken ohne Rand. Nicht nach unten schauen.',
        'Muy por encima del suelo, por puentes estrechos sin bordes. No mires abajo.',
      ],
    'Water, ijs, modder en plastic, en vakken die je motor of je stuur uitzetten. Alles kan gebeuren.':
      [
        'Water, ice, mud and plastic, and fields that switch off your engine or your steering. Anything can happen.',
        'Wasser, Eis, Schlamm und Plastik und Felder, die deinen Motor oder deine Lenkung abschalten. Alles kann passieren.',
        'Agua, hielo, barro y plástico, y zonas que apagan tu motor o tu dirección. Puede pasar de todo.',
      ],
    'Turbo na turbo over brede wegen, met de verste sprongen van allemaal. Hier telt alleen snelheid.':
      [
        'Turbo after turbo on wide roads, with the longest jumps of all. Only speed counts here.',
        'Turbo um Turbo auf breiten Straßen, mit den weitesten Sprüngen von allen. Hier zählt nur Tempo.',
        'Turbo tras turbo por carreteras anchas, con los saltos más largos de todos. Aquí solo cuenta la velocidad.',
      ],
    'Alles wat je geleerd hebt op één baan: dubbele schansen, smalle bruggen en kurkentrekkers zonder eind.':
      [
        'Everything you have learned on one track: double ramps, narrow bridges and endless corkscrews.',
        'Alles, was du gelernt hast, auf einer Bahn: Doppelschanzen, schmale Brücken und endlose Korkenzieher.',
        'Todo lo que has aprendido en una sola pista: rampas dobles, puentes estrechos y sacacorchos sin fin.',
      ],

    'STUNT · LOOPING · KURK': [
      'STUNT · LOOP · CORKSCREW',
      'STUNT · LOOPING · KORKENZIEHER',
      'STUNT · LOOPING · SACACORCHOS',
    ],
    'STUNT · DUBBELE LOOPING': [
      'STUNT · DOUBLE LOOP',
      'STUNT · DOPPELLOOPING',
      'STUNT · DOBLE LOOPING',
    ],
    'STUNT · IJS · KURKENTREKKERS': [
      'STUNT · ICE · CORKSCREWS',
      'STUNT · EIS · KORKENZIEHER',
      'STUNT · HIELO · SACACORCHOS',
    ],
    'STUNT · DUIKVLUCHT · LOOPING': [
      'STUNT · DIVE · LOOP',
      'STUNT · STURZFLUG · LOOPING',
      'STUNT · PICADO · LOOPING',
    ],
    'STUNT · DUBBELE SCHANS': [
      'STUNT · DOUBLE RAMP',
      'STUNT · DOPPELSCHANZE',
      'STUNT · RAMPA DOBLE',
    ],
    'STUNT · KNOOP · KRAPPE BOCHTEN': [
      'STUNT · KNOT · TIGHT BENDS',
      'STUNT · KNOTEN · ENGE KURVEN',
      'STUNT · NUDO · CURVAS CERRADAS',
    ],
    'STUNT · HOOG · GEEN RANDEN': [
      'STUNT · HIGH · NO EDGES',
      'STUNT · HOCH · KEIN RAND',
      'STUNT · ALTURA · SIN BORDES',
    ],
    'STUNT · ELKE ONDERGROND': [
      'STUNT · EVERY SURFACE',
      'STUNT · JEDER UNTERGRUND',
      'STUNT · TODAS LAS SUPERFICIES',
    ],
    'STUNT · TURBO · TOPSNELHEID': [
      'STUNT · TURBO · TOP SPEED',
      'STUNT · TURBO · HÖCHSTTEMPO',
      'STUNT · TURBO · MÁXIMA VELOCIDAD',
    ],
    'STUNT · ALLES DOOR ELKAAR': [
      'STUNT · ALL OF IT',
      'STUNT · ALLES ZUSAMMEN',
      'STUNT · TODO A LA VEZ',
    ],

    // ---- races ----
    Zilver: ['Silver', 'Silber', 'Plata'],
    Goud: ['Gold', 'Gold', 'Oro'],
    CHECKPOINT: ['CHECKPOINT', 'CHECKPOINT', 'PUNTO DE CONTROL'],
    'BESTE TIJD!': ['BEST TIME!', 'BESTZEIT!', '¡MEJOR TIEMPO!'],
    SECTOR: ['SECTOR', 'SEKTOR', 'SECTOR'],
    'VAN DE BAAN!': ['OFF THE TRACK!', 'VON DER BAHN!', '¡FUERA DE LA PISTA!'],
    'terug naar het checkpoint': [
      'back to the checkpoint',
      'zurück zum Checkpoint',
      'vuelta al punto de control',
    ],
    'TERUG NAAR CHECKPOINT': [
      'BACK TO CHECKPOINT',
      'ZURÜCK ZUM CHECKPOINT',
      'VUELTA AL PUNTO DE CONTROL',
    ],
    'MOOIE SPRONG!': ['NICE JUMP!', 'SCHÖNER SPRUNG!', '¡BUEN SALTO!'],
    'in de lucht': ['in the air', 'in der Luft', 'en el aire'],
    'LANCEER!': ['LAUNCH!', 'ABFLUG!', '¡LANZAMIENTO!'],
    'HOEPEL!': ['HOOP!', 'RING!', '¡ARO!'],
    'GOUDEN RING!': ['GOLD RING!', 'GOLDENER RING!', '¡ANILLO DE ORO!'],
    'MOTOR UIT!': ['ENGINE OFF!', 'MOTOR AUS!', '¡MOTOR APAGADO!'],
    'rol door op je vaart': ['keep rolling', 'roll mit Schwung weiter', 'sigue con la inercia'],
    'GEEN STUUR!': ['NO STEERING!', 'KEINE LENKUNG!', '¡SIN DIRECCIÓN!'],
    'rechtdoor tot het effect weg is': [
      'straight on until it wears off',
      'geradeaus, bis es vorbei ist',
      'recto hasta que se pase',
    ],
    SLOWMOTION: ['SLOW MOTION', 'ZEITLUPE', 'CÁMARA LENTA'],
    'REACTOR!': ['REACTOR!', 'REAKTOR!', '¡REACTOR!'],
    'stuur in de lucht': ['steer in the air', 'lenke in der Luft', 'gira en el aire'],
    'Geen medaille': ['No medal', 'Keine Medaille', 'Sin medalla'],
    'voor je medaille': ['for your medal', 'für deine Medaille', 'por tu medalla'],
    'Betere medaille': ['Better medal', 'Bessere Medaille', 'Mejor medalla'],
    'beste ronde': ['best run', 'beste Fahrt', 'mejor vuelta'],
    'Jouw beste ronde: ': ['Your best run: ', 'Deine beste Fahrt: ', 'Tu mejor vuelta: '],
    Sprongen: ['Jumps', 'Sprünge', 'Saltos'],
    'Gouden ringen': ['Gold rings', 'Goldringe', 'Anillos de oro'],
    Brons: ['Bronze', 'Bronze', 'Bronce'],
  };
