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
#include "whole_answers.h"

namespace client {

/// What a call asks of the server, whoever calls.
struct RestCall {
  std::string url{};  // begins with a slash below the API, else with https://
  std::optional<std::string> body{};
  std::vector<net::FormPart> form{};  // instead
  std::string method = "POST";
  bool mayNeedCaptcha = false;
  bool isQuiet = false;  // only the caller is told of a failure, unless that shuts the player out

  /// A change of which no answer tells that is ever shown, so that none gets too old by it. Of its failure a player
  /// hears only if he has just tapped.
  bool isUnseen = false;

  // Refusals by their keys: those that mean that it is so already, and those that the caller knows to deal with, so
  // that the player is not told.
  std::vector<std::string_view> doneKeys{};
  std::vector<std::string_view> expectedKeys{};

  /// What a wish decides, if a later one can decide it anew: as "hat", but "like 7" for one of many. Of those that wait
  /// for an earlier one only the last is sent then; the others end as cancelled.
  std::string matter{};

  /// What the player has been shown before a deed, as the last message of a chat. Who does the same when he has been
  /// shown more means another one.
  std::string shown{};

  // The rest is filled in by the RestCaller.
  int player = 0;           // who asks, by his number in the RestService; 0 if that is nobody's matter
  bool isRepeated = false;  // as the token was refused the first time
  enum class Kind { Question, Wish, Deed };
  Kind kind = Kind::Question;
  std::shared_ptr<void> item{};  // what the caller gets
  std::function<Task<RequestResult>(const std::shared_ptr<void>& item)> find{};

  /// Reads the body of a success, and returns what is wrong with it.
  std::function<std::string(const std::string& body)> read{};
};

/// What the search for a deed ends with that is not done.
inline RequestResult NotDone() { return RequestResult::CreateClientError({.Key = "not_done"}); }

/// A record as the body of a call.
template <class T>
std::string AsBody(const T& record) {
  return json::ToText(record, json::RestBodies);
}

/// The forms in which calls are made, with the player's token or without. They say what a call is for, and so what
/// becomes of it when its answer is lost or comes late. Each ends with a result, whatever happens, and when it is known
/// how things stand. A change can't be called back, so it takes no token; whoever waits for it may go.
///
/// Where an answer is read that may be empty, T is a std::optional.
class RestCaller {
 public:
  virtual ~RestCaller() = default;

  // Questions. If something has changed since one was asked, it is asked again.

  template <class T>
  Task<RequestResultOf<T>> Get(std::string url, CancellationToken token = {}) {
    return Read<T>({.url = std::move(url), .method = "GET"}, std::move(token));
  }
  template <class T>
  Task<RequestResultOf<T>> Ask(std::string url, std::string body, CancellationToken token = {}) {
    return Ask<T>({.url = std::move(url), .body = std::move(body)}, std::move(token));
  }
  template <class T>
  Task<RequestResultOf<T>> Ask(RestCall call, CancellationToken token = {}) {
    return Read<T>(std::move(call), std::move(token));
  }

  // Wishes: that something be so. They are said again until there is an answer, so the server may hear them twice. What
  // it answers has to be the same then. Of two with the same path the later one has the last word.

  Task<RequestResult> Ensure(RestCall call) {
    call.kind = RestCall::Kind::Wish;
    return Send(std::move(call), {});
  }
  template <class T>
  Task<RequestResultOf<T>> Ensure(RestCall call) {
    call.kind = RestCall::Kind::Wish;
    return Read<T>(std::move(call), {});
  }

  // Deeds: what would count twice, as all that costs something. They are sent once. If the answer is lost, `find` looks
  // for what has come of it, and answers in place of the server: with NotDone() if it is not done, or with
  // PlayerAlreadyInRoom. Any other failure leaves that unknown. If the player does the same again then, it looks once
  // more before anything is sent; see `shown`.

  Task<RequestResult> DoOnce(RestCall call, std::function<Task<RequestResult>()> find) {
    call.kind = RestCall::Kind::Deed;
    call.find = [find = std::move(find)](const std::shared_ptr<void>&) { return find(); };
    return Send(std::move(call), {});
  }
  template <class T>
  Task<RequestResultOf<T>> DoOnce(RestCall call, std::function<Task<RequestResultOf<T>>()> find) {
    auto item = std::make_shared<T>();
    call.kind = RestCall::Kind::Deed;
    call.item = item;
    call.find = [find = std::move(find)](const std::shared_ptr<void>& found) {
      return Take<T>(find(), std::static_pointer_cast<T>(found));
    };
    return Read<T>(std::move(call), {}, item);
  }

 protected:
  virtual Task<RequestResult> Send(RestCall call, CancellationToken token) = 0;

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
    if (call.method == "POST" && !call.body && call.form.empty()) {
      call.body = "null";
    }
    call.read = [item](const std::string& body) -> std::string {
      std::string error = body.empty() ? "" : json::ReadText(body, json::RestAnswers, json::TypeOf<T>, item.get());
      return error.empty() && !IsWhole(*item) ? "it lacks what matters most" : error;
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
