#pragma once

#include <atomic>
#include <cstddef>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "address.h"
#include "engine/core/scope.h"

namespace net {

using HttpHeaders = std::vector<std::pair<std::string, std::string>>;

/// The fraction of a request that has been sent. Updated on another thread during the upload.
using UploadProgress = std::shared_ptr<std::atomic<float>>;

struct HttpContent {
  std::string bytes{};
  std::string type = "application/json; charset=utf-8";
  UploadProgress uploadProgress{};  // optional
};

struct HttpRequest {
  std::string url{};
  std::string method = "GET";
  HttpHeaders headers{};
  std::optional<HttpContent> content{};
};

/// A field of a multipart form. If it has a file name, it is sent as a file.
struct FormPart {
  std::string name{};
  std::string bytes{};
  std::string fileName{};
  UploadProgress uploadProgress{};  // of the whole form
};

HttpContent MakeForm(const std::vector<FormPart>& parts);

/// The reason why there is no response.
enum class HttpFailure {
  None,
  Malformed,  // the URL or a header of the request
  NoConnection,
  UntrustedServer,
  ConnectTimeout,
  Timeout,
  TooLarge,         // the response exceeds the limit
  ConnectionFailed  // for any other reason, possibly after the server has received the request
};

struct HttpResponse {
  int status = 0;
  HttpHeaders headers{};
  std::string body{};
  HttpFailure failure = HttpFailure::None;
  std::string error{};  // describes the failure, without any data from the request

  /// Returns true if the server may have received the request although there is no response.
  bool HasFailedAfterConnecting() const;

  /// Returns the value of the first header with this name, ignoring case, or an empty string.
  std::string_view Header(std::string_view name) const;
};

struct HttpSettings {
  HttpHeaders headers{};      // sent with every request
  double timeoutSeconds = 6;  // for the whole call; large requests get more time
  std::size_t maxResponseBytes = 32 << 20;
  SelfSignedServer selfSignedServer{};
};

/// Sends HTTPS requests.
class HttpClient : public core::Service {
 public:
  /// Returns a response even on failure. Cancelling `token` aborts the transfer and cancels the task. Follows redirects
  /// of GET requests only, and never sends the headers of the request to another server.
  virtual core::Task<HttpResponse> Send(HttpRequest request, const core::CancellationToken& token = {}) = 0;
};

/// Sends the requests over the network, on its own thread. Reuses connections.
class HttpThread : public HttpClient {
 public:
  explicit HttpThread(HttpSettings settings = {});
  ~HttpThread() override;

  core::Task<HttpResponse> Send(HttpRequest request, const core::CancellationToken& token) override;

 private:
  struct Call;
  class Worker;

  void OnTick() override;

  std::unique_ptr<Worker> _worker;
};

}  // namespace net
