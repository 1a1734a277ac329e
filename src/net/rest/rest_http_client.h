#pragma once

#include <optional>
#include <string>

#include "client.h"
#include "engine/net/http.h"
#include "util/request_result.h"

namespace client {

class AppRuntimeConfig;
class Fingerprint;

/// An HTTP request to any server.
struct RestRequest {
  std::string url{};
  std::string method = "GET";
  std::string authorization{};        // value of the Authorization header, or empty
  std::optional<std::string> body{};  // JSON
  std::vector<net::FormPart> form{};  // instead of `body`
  net::HttpHeaders headers{};
  bool isLogged = true;
};

struct RestResponse {
  RequestResult result;
  std::string body;
  int status = 0;  // HTTP status, or 0 if there was no response

  bool IsSuccess() const { return status / 100 == 2; }
  bool IsClientError() const { return status / 100 == 4; }  // retrying would not help
};

/// Sends requests with the headers that identify this client, and converts the HTTP status into a RequestResult.
class RestHttpClient : public Service {
 public:
  virtual Task<RestResponse> Send(RestRequest request, CancellationToken token = {});

 private:
  Inject<net::HttpClient> _http;
  Inject<AppRuntimeConfig> _config;
  Inject<Fingerprint> _fingerprint;
};

net::HttpSettings MakeHttpSettings(const AppRuntimeConfig& config, std::string userAgent);

}  // namespace client
