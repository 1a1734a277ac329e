#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "client.h"
#include "engine/core/scope.h"
#include "engine/json/json.h"
#include "engine/net/http.h"
#include "response_validation.h"
#include "util/request_result.h"

namespace client {

/// A request to the server, with options for retries and errors.
struct RestCall {
  std::string url{};  // an API path that begins with a slash, or a full https:// URL
  std::optional<std::string> body{};
  std::vector<net::FormPart> form{};  // instead of `body`
  std::string method = "POST";
  bool canShowCaptcha = false;  // if the server demands a captcha, the player solves it, and the call is sent again

  /// True if the caller handles errors on its own. RestService then neither shows nor logs them, but still handles bans
  /// and ended sessions.
  bool isQuiet = false;

  /// False for a change that does not affect anything on the screen. Such a change does not invalidate running queries.
  /// Its errors are shown only if the player has just touched the screen.
  bool hasVisibleEffect = true;

  std::vector<std::string_view> alreadyDoneErrors{};  // keys of errors that mean that the change was already made
  std::vector<std::string_view> handledErrors{};      // keys of errors without a toast, because the caller handles them

  /// Identifies what an idempotent call changes, such as "hat" for the player's hat. If several calls with the same key
  /// are waiting, only the most recent one is sent. The others are cancelled.
  std::string coalescingKey{};

  /// What the player saw before a non-idempotent call, such as the last message of a chat. An identical call counts as
  /// a retry if this is still the same, and otherwise as a new call.
  std::string stateBeforeCall{};

  // RestCaller sets the following members.
  int signInNumber = 0;  // see RestService::SignInNumber; 0 if the call does not depend on the player
  bool isRetry = false;  // true if the call is repeated with a new token
  enum class Kind { Query, Idempotent, NonIdempotent };
  Kind kind = Kind::Query;
  std::shared_ptr<void> parsedResponse{};
  std::function<Task<RequestResult>(const std::shared_ptr<void>& parsedResponse)> findOutcome{};

  /// Parses the body of a successful response. Returns an error message if this fails, and an empty string otherwise.
  std::function<std::string(const std::string& body)> parseBody{};
};

// If the response to a change is lost, `findOutcome` asks the server for the outcome. It returns the first of these
// errors if the server has not made the change, and the second if this is still unknown.
inline RequestResult ChangeNotMadeError() { return RequestResult::CreateClientError({.Key = "not_done"}); }
inline RequestResult OutcomeUnknownError() { return RequestResult::CreateTimeout(); }

template <class T>
std::string ToJsonBody(const T& record) {
  return json::ToText(record, json::RestRequests);
}

/// Base class for sending requests, with or without the player's token. Queries, idempotent changes and non-idempotent
/// changes have separate methods, because lost and outdated responses are handled differently. All methods return a
/// result, even if there was no response. Changes can't be cancelled, so their methods take no CancellationToken.
///
/// T is the type of the response. Use a std::optional if the response may be empty.
class RestCaller {
 public:
  virtual ~RestCaller() = default;

  // Queries only read data. If data changes on the server while a query is running, the query is repeated.

  template <class T>
  Task<RequestResultOf<T>> Get(std::string url, CancellationToken token = {}) {
    return SendAndParse<T>({.url = std::move(url), .method = "GET"}, std::move(token));
  }
  template <class T>
  Task<RequestResultOf<T>> Query(std::string url, std::string body, CancellationToken token = {}) {
    return Query<T>({.url = std::move(url), .body = std::move(body)}, std::move(token));
  }
  template <class T>
  Task<RequestResultOf<T>> Query(RestCall call, CancellationToken token = {}) {
    return SendAndParse<T>(std::move(call), std::move(token));
  }

  // Idempotent changes are sent again if the response is lost. The server may therefore receive them twice, and must
  // respond in the same way both times. Changes with the same path are made in the order of the calls.

  Task<RequestResult> SendIdempotent(RestCall call) {
    call.kind = RestCall::Kind::Idempotent;
    return Send(std::move(call), {});
  }
  template <class T>
  Task<RequestResultOf<T>> SendIdempotent(RestCall call) {
    call.kind = RestCall::Kind::Idempotent;
    return SendAndParse<T>(std::move(call), {});
  }

  // Non-idempotent changes, such as purchases, are sent only once. If the response is lost, `findOutcome` asks the
  // server whether the change was made. It returns ChangeNotMadeError() if not, or PlayerAlreadyInRoom if the
  // player is now in a room. After any other error, the outcome remains unknown. If the player then repeats the call,
  // `findOutcome` runs again first, so that the change is not made twice.

  Task<RequestResult> SendOnceOrFindOutcome(RestCall call, std::function<Task<RequestResult>()> findOutcome) {
    call.kind = RestCall::Kind::NonIdempotent;
    call.findOutcome = [find = std::move(findOutcome)](const std::shared_ptr<void>&) { return find(); };
    return Send(std::move(call), {});
  }
  template <class T>
  Task<RequestResultOf<T>> SendOnceOrFindOutcome(RestCall call, std::function<Task<RequestResultOf<T>>()> findOutcome) {
    auto item = std::make_shared<T>();
    call.kind = RestCall::Kind::NonIdempotent;
    call.parsedResponse = item;
    call.findOutcome = [find = std::move(findOutcome)](const std::shared_ptr<void>& foundItem) {
      return DetachItem<T>(find(), std::static_pointer_cast<T>(foundItem));
    };
    return SendAndParse<T>(std::move(call), {}, item);
  }

 protected:
  virtual Task<RequestResult> Send(RestCall call, CancellationToken token) = 0;

 private:
  template <class T>
  static Task<RequestResult> DetachItem(Task<RequestResultOf<T>> task, std::shared_ptr<T> item) {
    RequestResultOf<T> result = co_await std::move(task);
    *item = std::move(result.Item);
    co_return RequestResult(std::move(result));
  }

  template <class T>
  Task<RequestResultOf<T>> SendAndParse(RestCall call, CancellationToken token,
                                        std::shared_ptr<T> item = std::make_shared<T>()) {
    if (call.method == "POST" && !call.body && call.form.empty()) {
      call.body = "null";
    }
    call.parseBody = [item](const std::string& body) -> std::string {
      std::string error = body.empty() ? "" : json::ReadText(body, json::RestResponses, json::TypeOf<T>, item.get());
      return error.empty() && !HasContent(*item) ? "required fields are missing" : error;
    };
    return AttachItem<T>(Send(std::move(call), std::move(token)), item);
  }

  template <class T>
  static Task<RequestResultOf<T>> AttachItem(Task<RequestResult> task, std::shared_ptr<T> item) {
    RequestResultOf<T> result = co_await std::move(task);
    if (result.Success()) {
      result.Item = std::move(*item);
    }
    co_return result;
  }
};

}  // namespace client
