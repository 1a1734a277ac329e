// Tests the hubs with an independent client while other connections send invalid data.
import assert from 'node:assert/strict';
import {EventEmitter, once} from 'node:events';
import {createRequire} from 'node:module';

const require = createRequire(`${process.cwd()}/`);
const {HttpTransportType, HubConnectionBuilder, LogLevel} = require('@microsoft/signalr');
const WebSocket = require('ws');

const url = process.argv[2];

async function signIn(device) {
  const response = await fetch(`${url}/api/v1/auth/signIn`, {
    method: 'POST',
    body: JSON.stringify({authProvider: 'fingerprint', providerToken: device}),
  });
  return response.json();
}

const {token} = await signIn('good');
const hub = new HubConnectionBuilder()
                .withUrl(`${url}/quarn/lobbySocket`, {
                  accessTokenFactory: () => token,
                  skipNegotiation: true,
                  transport: HttpTransportType.WebSockets,
                })
                .configureLogging(LogLevel.None)
                .build();
const events = new EventEmitter();
for (const name of ['Lobby_RoomsFullState', 'Lobby_RoomUpdate', 'Lobby_RoomUpdates', 'Lobby_RoomRemoved']) {
  hub.on(name, (content) => events.emit(name === 'Lobby_RoomsFullState' ? 'all' : 'change', content));
}
hub.onclose((error) => assert.fail(`The connection was lost: ${error}`));
await hub.start();

const greeting = '{"protocol":"json","version":1}\x1E';
const nonsense = [
  'nonsense',  // without an end marker
  '\x1E\x1E\x1E',
  '{}\x1E',
  '{"type":1}\x1E',
  '{"type":1,"target":"SubscribeOnBet","arguments":{"a":1}}\x1E',
  '{"type":1,"target":"SubscribeOnBet","arguments":["five"],"invocationId":"1"}\x1E',
  '{"type":1,"target":"SubscribeOnBet","arguments":[1e99]}\x1E',
  '{"type":99}\x1E',
  '['.repeat(100_000) + '\x1E',
  'x'.repeat(2_000_000),
  Buffer.from([0xff, 0xfe, 0x1e]),
];
const others = (await signIn('bad')).token;
for (const path of ['/quarn/lobbySocket', '/socialSocket', '/nowhere']) {
  for (const beginning of [[], [greeting]]) {
    for (const text of nonsense) {
      const socket = new WebSocket(url.replace('https', 'wss') + path, {headers: {Authorization: `Bearer ${others}`}});
      socket.on('error', () => {});
      socket.on('open', () => {
        [...beginning, text, text].forEach((part) => socket.send(part));
        setTimeout(() => socket.terminate(), 50);
      });
      socket.on('unexpected-response', () => socket.terminate());
    }
  }
}

const all = once(events, 'all');
await hub.invoke('SubscribeOnBet', 500);
assert.ok((await all)[0].rooms.length > 3);
for (let i = 0; i < 3; ++i) {
  await once(events, 'change');
}
await assert.rejects(hub.invoke('SubscribeOnBet', 'five'));
await assert.rejects(hub.invoke('Cheat'), /Unknown hub method/);
await hub.invoke('SubscribeOnBet', 1000);
process.exit();
