// Tests the hub server with an independent client.
import assert from "node:assert/strict";
import { once, EventEmitter } from "node:events";
import { createRequire } from "node:module";

const { HttpTransportType, HubConnectionBuilder, LogLevel } = createRequire(`${process.cwd()}/`)("@microsoft/signalr");

const connect = (token) =>
  new HubConnectionBuilder()
    .withUrl(process.argv[2], {
      accessTokenFactory: () => token,
      skipNegotiation: true,
      transport: HttpTransportType.WebSockets,
    })
    .withAutomaticReconnect([0])
    .configureLogging(LogLevel.None)
    .build();

await assert.rejects(connect("stale").start(), /wrong token/);

const hub = connect("secret");
const events = new EventEmitter();
hub.on("Greet", (name) => events.emit("greet", name));
hub.onreconnected(() => events.emit("reconnected"));
hub.onclose((error) => events.emit("close", error));
await hub.start();

assert.deepEqual(await hub.invoke("Echo", 1, "two"), [1, "two"]);
await assert.rejects(hub.invoke("Fail"), /no seat/);

hub.send("Say", '{"type":1,"target":"Greet","arguments":["Ann"]}\x1E');
assert.deepEqual(await once(events, "greet"), ["Ann"]);

hub.send("Drop");
await once(events, "reconnected");

hub.send("Say", '{"type":7,"error":"banned"}\x1E');
assert.match((await once(events, "close"))[0].message, /banned/);
process.exit();
