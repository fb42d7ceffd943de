/** Work that takes much memory is done for a few calls of one place at a time. */
import type { ServerResponse } from 'node:http';

const AT_ONCE = 4;
/** Whoever says nothing and takes nothing for so long has left (ms). */
const SILENCE = 20_000;

/** Those of a place that are at work, then those that wait; each begins when it is called. */
const lines = new Map<string, (() => void)[]>();

/** Waits until it is a call's turn, which lasts until its answer has gone or its caller has left. */
export function itsTurn(place: string, response: ServerResponse): Promise<void> {
  return new Promise((done) => {
    const begin = (): void => {
      response.setTimeout(SILENCE);
      done();
    };
    const line = lines.get(place) ?? [];
    lines.set(place, line);
    if (line.push(begin) <= AT_ONCE) begin();
    response.once('close', () => {
      line.splice(line.indexOf(begin), 1);
      line[AT_ONCE - 1]?.();
      if (!line.length) lines.delete(place);
    });
  });
}
