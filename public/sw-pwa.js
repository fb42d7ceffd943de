// Some browsers install only pages that have a worker listening for requests. This one answers
// nothing and keeps nothing: every file comes from the server, as without it.
self.addEventListener('install', () => self.skipWaiting());
self.addEventListener('activate', (e) => e.waitUntil(self.clients.claim()));
self.addEventListener('fetch', () => {});
