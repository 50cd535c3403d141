import type { Page } from '@playwright/test';
import { createSocket, type Socket } from 'node:dgram';
import type { Signal } from '#/contract/calls';

/** The way that a call's sound and pictures take between two phones; taking a page offline doesn't touch it. */
export interface CallRoad {
  cut(isCut: boolean): void;
  close(): void;
}

/** Leads the calls of these phones through here. To be asked for before they call. */
export async function leadCalls(pages: Page[]): Promise<CallRoad> {
  const sockets: Socket[] = [];
  let isCut = false;

  const open = async (address: string, take: (packet: Buffer, from: [number, string]) => void) => {
    const socket = createSocket('udp4', (packet, { port, address: sender }) => {
      if (!isCut) take(packet, [port, sender]);
    });
    socket.on('error', () => undefined);
    sockets.push(socket);
    await new Promise<void>((resolve) => socket.bind(0, address, resolve));
    return socket;
  };

  /** Opens another port, which passes on to this one, and back to each sender. */
  const portBefore = async (port: number, address: string) => {
    const backs = new Map<string, Promise<Socket>>();
    const front = await open(address, (packet, sender) => {
      const name = sender.join();
      const back = backs.get(name) ?? open(address, (answer) => front.send(answer, ...sender));
      backs.set(name, back);
      void back.then((socket) => socket.send(packet, port, address));
    });
    return front.address().port;
  };

  for (const page of pages) {
    await page.route('**/signal', async (route) => {
      const signal = route.request().postDataJSON() as Signal;
      if (signal.kind !== 'ice') {
        // An offer that is sent again holds candidates, too.
        const sdp = signal.payload.sdp.replace(/^a=candidate:.*\r\n/gm, '');
        return route.continue({ postData: { ...signal, payload: { ...signal.payload, sdp } } });
      }
      // "candidate:1 1 udp 2113937151 10.0.0.2 41000 typ host …"
      const parts = signal.payload.candidate?.split(' ') ?? [];
      const [, , protocol, , address = '', port] = parts;
      if (protocol?.toLowerCase() !== 'udp' || !/^[\d.]+$/.test(address)) return route.fulfill({ json: {} });
      parts[5] = String(await portBefore(Number(port), address));
      const payload = { ...signal.payload, candidate: parts.join(' ') };
      return route.continue({ postData: { ...signal, payload } });
    });
  }
  return {
    cut: (cut) => {
      isCut = cut;
    },
    close: () => sockets.forEach((socket) => socket.close()),
  };
}
