#pragma once

#include <mutex>
#include <thread>

#include "app_test.h"

namespace client {

/// Base class of tests that open pages of the service in a browser. It is another program, so it needs a real server,
/// which passes its requests on, and real time.
class BrowserTest : public AppTest {
 protected:
  BrowserTest() {
    WriteFile(folder / "certificate.pem", _identity.certificate);
    server.reset();
    server.emplace(network, MakeRoutes(), _gateway.Port());  // the client tells the browser the address
  }
  ~BrowserTest() override {
    End();
    _lock.unlock();
  }

  void OnFrame() override {
    AppTest::OnFrame();
    if (isBrowserOpen) {
      _lock.unlock();
      do {
        std::this_thread::sleep_for(UiDriver::DefaultMinFrameTime);
      } while (_waitingRequestCount > 0);
      _lock.lock();
    }
  }

  bool isBrowserOpen = false;

 private:
  net::Reply PassOn(const net::HttpRequest& request) {
    ++_waitingRequestCount;
    std::lock_guard lock(_mutex);
    --_waitingRequestCount;
    return server->Handle(request);
  }

  std::atomic<int> _waitingRequestCount = 0;
  std::mutex _mutex;
  std::unique_lock<std::mutex> _lock{_mutex};  // except while this thread waits for the browser
  net::Identity _identity = net::MakeIdentity();
  net::Server _gateway{{.defaultHandler = [this](const net::HttpRequest& request) { return PassOn(request); }},
                       _identity};
};

}  // namespace client
