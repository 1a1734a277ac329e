#pragma once

#include <functional>
#include <set>
#include <unordered_map>

#include "refusal.h"
#include "sessions.h"

namespace service {

/// A call with what it says outside its body.
class Call {
 public:
  explicit Call(const net::HttpRequest& request);

  std::int64_t player = 0;               // who calls, where not anybody may
  std::vector<std::string_view> places;  // what stands in the path where the route has {}

  /// A value of the query, or an empty text.
  std::string Get(std::string_view name) const;
  std::vector<std::string> GetAll(std::string_view name) const;

  /// Refuses what is no number.
  std::int64_t GetNumber(std::string_view name) const { return Number(Get(name)); }
  static std::int64_t Number(std::string_view text);

  std::string_view Header(std::string_view name) const;
  const net::HttpContent& Content() const { return *_request.content; }

 private:
  const net::HttpRequest& _request;
  std::vector<std::pair<std::string, std::string>> _query;
};

/// Who may call, and how much; and whether that changes something, if a POST does not or a GET does.
struct Limits {
  bool isForAnybody = false;  // without a token
  int aMinute = 6000;         // calls of one player or device
  bool isForPeople = false;   // who solves a captcha may call again
  std::size_t size = 64 << 10;
  std::optional<bool> isChange{};
};

inline constexpr Limits ForAnybody{.isForAnybody = true};

/// Finds who answers a call, and lets only those through that keep to the limits.
class Api {
 public:
  Api(Situation& situation, Sessions& sessions) : _situation(situation), _sessions(sessions) {}

  /// Adds what begins with the path of the API: Add("POST /friends/{}", handler). The handler gets the Call and, if it
  /// takes a second argument, what the body says. It returns a record, a Reply or nothing, or throws a Refusal.
  template <class Handler>
  void Add(const std::string& route, const Limits& limits, Handler handler) {
    std::size_t path = route.find('/');
    AddBeside(route.substr(0, path) + "/api/v1" + route.substr(path), limits, std::move(handler));
  }

  template <class Handler>
  void Add(const std::string& route, Handler handler) {
    Add(route, {}, std::move(handler));
  }

  /// Adds what stands beside the API.
  template <class Handler>
  void AddBeside(const std::string& route, const Limits& limits, Handler handler) {
    Put(route, limits, Wrap(std::function(std::move(handler))));
  }

  net::Reply Answer(const net::HttpRequest& request);

  /// The paths of all calls that change something.
  std::vector<std::string> Changes() const;

  /// Gives a token that lets one call for people through.
  std::string SolveCaptcha();

  std::string captchaKey;  // tells the client which captcha to show

  /// What goes wrong with this path now, or none.
  std::optional<Fault> TakeFault(std::string_view path);

 private:
  using Action = std::function<net::Reply(const Call&)>;

  struct Route {
    std::vector<std::string> parts;  // the method first
    Limits limits;
    Action run;
  };

  template <class Answer>
  static Action Wrap(std::function<Answer(const Call&)> handler) {
    return [handler = std::move(handler)](const Call& call) { return ReplyOf([&] { return handler(call); }); };
  }

  template <class Answer, class Body>
  static Action Wrap(std::function<Answer(const Call&, Body)> handler) {
    return [handler = std::move(handler)](const Call& call) {
      auto body = json::FromText<std::remove_cvref_t<Body>>(call.Content().bytes, json::HubPayloads);
      if (!body) {
        throw Refusal({.status = 400, .body = json::ToText(data::ErrorResponse{"", body.error}, json::HubPayloads)});
      }
      return ReplyOf([&] { return handler(call, *body); });
    };
  }

  template <class Function>
  static net::Reply ReplyOf(Function run) {
    using Answer = decltype(run());
    if constexpr (std::is_void_v<Answer>) {
      run();
      return {};
    } else if constexpr (std::is_same_v<Answer, net::Reply>) {
      return run();
    } else if constexpr (requires(Answer answer) { answer.has_value(); }) {
      Answer answer = run();
      return answer ? ReplyOf([&] { return *answer; }) : net::Reply();
    } else {
      return {.body = json::ToText(run(), json::HubPayloads),
              .headers = {{"Content-Type", "application/json; charset=utf-8"}}};
    }
  }

  void Put(const std::string& route, const Limits& limits, Action run);
  net::Reply AnswerWell(const net::HttpRequest& request);
  net::Reply Pass(const net::HttpRequest& request);
  void Count(const Route& route, const Call& call);

  Situation& _situation;
  Sessions& _sessions;
  std::vector<Route> _routes;
  std::unordered_map<std::string, int> _counts;  // of this minute
  std::int64_t _minute = 0;
  std::set<std::string, std::less<>> _captchas;  // that have been solved
};

}  // namespace service
