/** Work that takes memory or the database is done for a few calls at a time, in turn for all who ask. */
import type { ServerResponse } from 'node:http';

interface Limits {
  /** how many have their turn together: for one account or one place, and in all */
  one: number;
  all: number;
  /**
   * With it a turn lasts until the answer has gone, unless its caller stands still for so long while
   * others wait for it (ms); without, until the work is done.
   */
  patience?: number;
}

/** Every turn is over after so long, whatever it waits for: the game waits 10 s at most for an answer (ms). */
const OVER = 30_000;
/** How often each turn is looked at (ms). */
const LOOKS = 250;
/** Who sends and takes less than this while others have patience stands still (bytes). */
const LEAST = 2 ** 14;

interface Turn {
  /** the account, the place, or first the one and then the other, that it counts for */
  whose: readonly string[];
  begin(): void;
}

/** Does a call's work when it is its turn. Who leaves before never gets one. */
type InTurn = (
  whose: readonly string[],
  response: ServerResponse,
  work: () => Promise<void>,
) => Promise<void>;

/** How much has come from a caller and gone to them (bytes). */
const moved = ({ socket }: ServerResponse): number =>
  socket ? socket.bytesRead + socket.bytesWritten : 0;

/** Whether the work goes on only once the caller sends or takes more. */
const waitsForCaller = ({ req, headersSent }: ServerResponse): boolean =>
  headersSent || (!!req.readableFlowing && !req.complete);

export function takingTurns({ one, all, patience }: Limits): InTurn {
  const working: Turn[] = [];
  const waiting: Turn[] = [];
  /** When accounts and places had their last turn (ms); forgotten when all are done. */
  const served = new Map<string, number>();

  const remove = (list: Turn[], turn: Turn): void => {
    if (list.includes(turn)) list.splice(list.indexOf(turn), 1);
  };
  /** Whether account and place have room for a turn, or will have it once another one is over. */
  const hasRoom = ({ whose }: Turn, over?: Turn): boolean =>
    whose.every(
      (who) => working.filter((turn) => turn !== over && turn.whose.includes(who)).length < one,
    );
  const last = (who: string): number => served.get(who) ?? 0;
  const byLast = ({ whose: a }: Turn, { whose: b }: Turn): number =>
    a.map((who, i) => last(who) - last(b[i])).find((later) => later !== 0) ?? 0;

  /** Begins with the account that had no turn for the longest time; of several, with such a place. */
  const next = (): void => {
    if (working.length >= all) return;
    const [turn] = waiting.filter((turn) => hasRoom(turn)).sort(byLast);
    if (!turn) return;
    remove(waiting, turn);
    working.push(turn);
    for (const who of turn.whose) served.set(who, performance.now());
    turn.begin();
    next();
  };

  return async (whose, response, work) => {
    if (response.closed) return;
    const gone = new Promise<void>((done) => response.once('close', done));
    const turn: Turn = { whose, begin: () => {} };
    response.once('close', () => remove(waiting, turn));
    await new Promise<void>((begin) => {
      turn.begin = begin;
      waiting.push(turn);
      next();
    });
    const end = (): void => {
      clearInterval(clock);
      remove(working, turn);
      if (!working.length && !waiting.length) served.clear();
      next();
    };
    const begun = performance.now();
    let before = moved(response);
    // Counted in looks, not by the clock: a server that is busy itself takes fewer.
    let still = 0;
    const clock = setInterval(() => {
      const now = moved(response);
      if (waitsForCaller(response) && now - before < LEAST) still += LOOKS;
      else {
        still = 0;
        before = now;
      }
      const inTheWay =
        patience && still >= patience && waiting.some((other) => hasRoom(other, turn));
      const over = performance.now() - begun > OVER;
      if (over || inTheWay) response.destroy();
      if (over) end();
    }, LOOKS);
    try {
      await work();
    } finally {
      if (patience) gone.then(end);
      else end();
    }
  };
}
