import { createServer, connect, type AddressInfo, type Socket } from 'node:net';

/** A network between the client and the server that breaks when a test says so. */
export async function startProxy(target: string) {
  const { hostname: host, port } = new URL(target);
  const sockets = new Set<Socket>();
  let isDown = false;
  const proxy = createServer((near) => {
    if (isDown) return void near.destroy();
    const far = connect({ host, port: Number(port) });
    for (const socket of [near, far]) {
      sockets.add(socket);
      socket.on('error', () => undefined);
      socket.on('close', () => {
        sockets.delete(socket);
        near.destroy();
        far.destroy();
      });
    }
    near.pipe(far);
    far.pipe(near);
  });
  await new Promise<void>((resolve) => proxy.listen(0, '127.0.0.1', resolve));
  return {
    address: `http://127.0.0.1:${(proxy.address() as AddressInfo).port}`,
    /** Whatever is on its way breaks off: requests that the server has already taken lose their answers. */
    async cut(ms: number) {
      isDown = true;
      sockets.forEach((socket) => socket.destroy());
      await new Promise((resolve) => setTimeout(resolve, ms));
      isDown = false;
    },
    close() {
      sockets.forEach((socket) => socket.destroy());
      proxy.close();
    },
  };
}
