#pragma once

#include <future>

#include "app_test.h"
#include "engine/net/mailbox.h"

namespace client {

/// Base class of tests that open pages of the service in a browser. It is another program, so it needs a real server,
/// which passes its requests on to this thread.
class BrowserTest : public AppTest {
 protected:
  BrowserTest() {
    WriteFile(folder / "certificate.pem", _identity.certificate);
    server.reset();
    server.emplace(network, MakeRoutes(), _gateway.Port());  // the client tells the browser the address
  }
  ~BrowserTest() override {
    End();
    _calls.TakeAll();  // or the gateway would wait for the replies
  }

  void OnFrame() override {
    AppTest::OnFrame();
    for (Call& call : _calls.TakeAll()) {
      call.reply.set_value(server->Handle(call.request));
    }
  }

 private:
  struct Call {
    net::HttpRequest request;
    std::promise<net::Reply> reply{};
  };

  net::Reply PassOn(const net::HttpRequest& request) {
    Call call{request};
    std::future<net::Reply> reply = call.reply.get_future();
    _calls.Put(std::move(call));
    return reply.get();
  }

  net::Mailbox<Call> _calls;
  net::Identity _identity = net::MakeIdentity();
  net::Server _gateway{{.defaultHandler = [this](const net::HttpRequest& request) { return PassOn(request); }},
                       _identity};
};

}  // namespace client
