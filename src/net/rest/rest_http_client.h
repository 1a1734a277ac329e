#pragma once

#include <optional>
#include <string>

#include "client.h"
#include "engine/net/http.h"
#include "util/request_result.h"

namespace client {

class AppRuntimeConfig;
class Fingerprint;

/// A request as it goes over the wire.
struct RestRequest {
  std::string url{};
  std::string method = "GET";
  std::string authorization{};        // the whole header, if there is one
  std::optional<std::string> body{};  // JSON
  std::vector<net::FormPart> form{};  // instead
  net::HttpHeaders headers{};
  bool isLogged = true;
};

struct RestAnswer {
  RequestResult result;
  std::string body;  // of a success
  int status = 0;    // of HTTP, none if there was no answer

  bool HasContent() const { return status / 100 == 2; }
  bool IsRefused() const { return status / 100 == 4; }  // so asking again is in vain
};

/// Sends requests with the headers by which the servers know this client, and tells what each status means.
class RestHttpClient : public Service {
 public:
  virtual Task<RestAnswer> Send(RestRequest request, CancellationToken token = {});

 private:
  Inject<net::HttpClient> _http;
  Inject<AppRuntimeConfig> _config;
  Inject<Fingerprint> _fingerprint;
};

/// What the HTTP client has to know of this client.
net::HttpSettings MakeHttpSettings(const AppRuntimeConfig& config, std::string userAgent);

}  // namespace client
