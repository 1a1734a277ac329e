// An HTTP/2 server that responds with the number of the connection on which a request has arrived. After a request for
// /silent, it stops responding on all open connections, as if they were dead. Prints its process id and its port.
import { createSecureServer } from "node:http2";

let connections = 0;
let silent = 0;
const server = createSecureServer({ cert: process.env.CERTIFICATE, key: process.env.KEY, allowHTTP1: true });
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
