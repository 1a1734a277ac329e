// Answers over the VERSION of HTTP and tells on which connection. Once it is asked for /silent, it says nothing more on
// all that are open, as if their lines were dead. Prints its process and its port.
import { createSecureServer } from "node:http2";
import { createServer } from "node:https";

let connections = 0;
let silent = 0;
const create = process.env.VERSION === "1.1" ? createServer : createSecureServer;
const server = create({ cert: process.env.CERTIFICATE, key: process.env.KEY });
server.on("secureConnection", (socket) => (socket.number = ++connections));
server.on("request", (request, response) => {
  if (request.url === "/silent") {
    silent = connections;
  }
  if (request.socket.number > silent) {
    response.writeEarlyHints({ link: "</style.css>; rel=preload" });
    response.end(`connection ${request.socket.number} of HTTP/${request.httpVersion}`);
  }
});
server.listen(0, "localhost", () => console.log(process.pid, server.address().port));
