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

/// Which share of a content has been sent, for whoever shows that while it goes on.
using SentShare = std::shared_ptr<std::atomic<float>>;

struct HttpContent {
  std::string bytes{};
  std::string type = "application/json; charset=utf-8";
  SentShare sentShare{};  // if anybody wants to know
};

struct HttpRequest {
  std::string url{};
  std::string method = "GET";
  HttpHeaders headers{};
  std::optional<HttpContent> content{};
};

/// A part of a form. With a file name it is a file.
struct FormPart {
  std::string name{};
  std::string bytes{};
  std::string fileName{};
  SentShare sentShare{};  // of the whole form
};

HttpContent MakeForm(const std::vector<FormPart>& parts);

/// Why there is no answer. Up to ConnectTimeout the server has not seen the request, which may be sent again.
enum class HttpFailure { None, Malformed, NoConnection, NotTrusted, ConnectTimeout, Timeout, TooLarge, Broken };

struct HttpAnswer {
  int status = 0;
  HttpHeaders headers{};
  std::string body{};
  HttpFailure failure = HttpFailure::None;
  std::string error{};  // the failure in words, without anything of the request

  /// The first header of this name, in any letter case, or an empty one.
  std::string_view Header(std::string_view name) const;
};

struct HttpSettings {
  HttpHeaders headers{};               // of every request
  double timeout = 6;                  // of the whole call, beside the time that a large content takes
  std::size_t answerLimit = 32 << 20;  // in bytes
  TrustedHost trusted{};
};

/// Sends requests over https on a thread of its own. Connections are kept for later requests.
class HttpClient : public core::Service {
 public:
  explicit HttpClient(HttpSettings settings = {});
  ~HttpClient() override;

  /// Ends with an answer whatever happens, except when `token` is cancelled: that stops the transfer. Redirects are
  /// followed where there is no content. To another server they carry no header of the request.
  virtual core::Task<HttpAnswer> Send(HttpRequest request, const core::CancellationToken& token = {});

 private:
  struct Call;
  class Worker;

  void OnTick() override;

  std::unique_ptr<Worker> _worker;
};

}  // namespace net
