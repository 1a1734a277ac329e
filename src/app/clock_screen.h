#pragma once

#include "client.h"
#include "engine/net/http.h"
#include "engine/ui/ui.h"

namespace client {

/// Where the service is.
struct ServiceAddress {
  std::string url;
};

/// Shows the time of the service, or why there is none.
class ClockScreen : public Component {
 public:
  ClockScreen() { _ask->Clicked.Add(this, &ClockScreen::Ask); }

  void OnStart() override { Start(Ask()); }

 private:
  Task<> Ask();

  Inject<net::HttpClient> _http;
  Inject<ServiceAddress> _service;
  Child<Text> _time{"time"};
  Child<Button> _ask{"ask"};
};

}  // namespace client
