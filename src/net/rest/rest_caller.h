#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "client.h"
#include "engine/core/scope.h"
#include "engine/json/json.h"
#include "engine/net/http.h"
#include "util/request_result.h"

namespace client {

/// What a call asks of the server, whoever calls.
struct RestCall {
  std::string url{};  // begins with a slash below the API, else with https://
  std::string method = "GET";
  std::optional<std::string> body{};
  std::vector<net::FormPart> form{};
  bool mayNeedCaptcha = false;
  bool isQuiet = false;  // nobody is told how it ends, but for the caller

  /// What the call is for, and so what becomes of it if its answer is lost or overtaken.
  enum class Kind {
    Question,  // is asked again if something has changed since
    Wish,      // that something be so: is said again until there is an answer
    Deed       // would count twice, so `isDone` looks for it instead
  };
  Kind kind = Kind::Deed;
  std::vector<std::string_view> doneKeys{};          // refusals of a wish by which the server says that it is so already
  std::function<Task<RequestResult>()> isDone{};     // ends with a refusal if a deed is not

  /// Reads the body of a success, and returns what is wrong with it.
  std::function<std::string(const std::string& body)> read{};
};

/// A record as the body of a call.
template <class T>
std::string Body(const T& record) {
  return json::ToText(record, json::RestBodies);
}

/// The forms in which calls are made, with the player's token or without. Each ends with a result, whatever happens.
class RestCaller {
 public:
  virtual ~RestCaller() = default;

  virtual Task<RequestResult> Send(RestCall call, CancellationToken token) = 0;

  /// Nobody but the caller learns how this one ends.
  Task<RequestResult> Get(std::string url, CancellationToken token = {}) {
    return Send({.url = std::move(url), .isQuiet = true}, std::move(token));
  }

  /// Wants something to be so. The server may hear it twice.
  Task<RequestResult> Ensure(std::string url, std::vector<std::string_view> doneKeys = {},
                             std::optional<std::string> body = {}) {
    return Send({.url = std::move(url),
                 .method = "POST",
                 .body = std::move(body),
                 .kind = RestCall::Kind::Wish,
                 .doneKeys = std::move(doneKeys)},
                {});
  }
  template <class T>
  Task<RequestResultOf<T>> Ensure(std::string url, std::string body, std::vector<std::string_view> doneKeys = {}) {
    return Read<T>({.url = std::move(url),
                    .method = "POST",
                    .body = std::move(body),
                    .kind = RestCall::Kind::Wish,
                    .doneKeys = std::move(doneKeys)},
                   {});
  }

  /// Does what would count twice. `isDone` finds out if the answer is lost.
  Task<RequestResult> DoOnce(std::string url, std::function<Task<RequestResult>()> isDone) {
    return Send({.url = std::move(url), .method = "POST", .isDone = std::move(isDone)}, {});
  }
  Task<RequestResult> Post(std::string url, std::optional<std::string> body = {}, CancellationToken token = {}) {
    return Send({.url = std::move(url), .method = "POST", .body = std::move(body)}, std::move(token));
  }

  // These read the answer. Where it may be empty, T is a std::optional.
  template <class T>
  Task<RequestResultOf<T>> Get(std::string url, CancellationToken token = {}) {
    return Read<T>({.url = std::move(url), .kind = RestCall::Kind::Question}, std::move(token));
  }
  template <class T>
  Task<RequestResultOf<T>> Post(std::string url, std::string body = "null", CancellationToken token = {}) {
    return Read<T>({.url = std::move(url), .method = "POST", .body = std::move(body)}, std::move(token));
  }
  template <class T>
  Task<RequestResultOf<T>> DoOnce(RestCall call, std::function<Task<RequestResultOf<T>>()> find) {
    auto item = std::make_shared<T>();
    call.method = "POST";
    call.isDone = [item, find = std::move(find)] { return Take<T>(find(), item); };
    return Read<T>(std::move(call), {}, item);
  }
  template <class T>
  Task<RequestResultOf<T>> Ask(std::string url, std::string body, CancellationToken token = {}) {
    return Read<T>(
        {.url = std::move(url), .method = "POST", .body = std::move(body), .kind = RestCall::Kind::Question},
        std::move(token));
  }
  template <class T>
  Task<RequestResultOf<T>> PostQuietly(std::string url, std::string body, CancellationToken token = {}) {
    return Read<T>({.url = std::move(url), .method = "POST", .body = std::move(body), .isQuiet = true},
                   std::move(token));
  }
  template <class T>
  Task<RequestResultOf<T>> PostWithCaptchaCheck(std::string url, std::string body, CancellationToken token = {}) {
    return Read<T>({.url = std::move(url), .method = "POST", .body = std::move(body), .mayNeedCaptcha = true},
                   std::move(token));
  }
  template <class T>
  Task<RequestResultOf<T>> PostFormData(std::string url, std::vector<net::FormPart> form,
                                        CancellationToken token = {}) {
    return Read<T>({.url = std::move(url), .method = "POST", .form = std::move(form)}, std::move(token));
  }

 private:
  template <class T>
  static Task<RequestResult> Take(Task<RequestResultOf<T>> found, std::shared_ptr<T> item) {
    RequestResultOf<T> result = co_await std::move(found);
    *item = std::move(result.Item);
    co_return RequestResult(std::move(result));
  }

  template <class T>
  Task<RequestResultOf<T>> Read(RestCall call, CancellationToken token,
                                std::shared_ptr<T> item = std::make_shared<T>()) {
    call.read = [item](const std::string& body) {
      return body.empty() ? "" : json::ReadText(body, json::RestAnswers, json::TypeOf<T>, item.get());
    };
    return Attach<T>(Send(std::move(call), std::move(token)), item);
  }

  template <class T>
  static Task<RequestResultOf<T>> Attach(Task<RequestResult> task, std::shared_ptr<T> item) {
    RequestResultOf<T> result = co_await std::move(task);
    if (result.Success()) {
      result.Item = std::move(*item);
    }
    co_return result;
  }
};

}  // namespace client
