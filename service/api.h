#pragma once

#include <functional>
#include <map>
#include <set>

#include "api_error.h"
#include "sessions.h"

namespace service {

/// A request to the API, with its parsed path and query.
class Call {
 public:
  explicit Call(const net::HttpRequest& request);

  std::int64_t player = 0;                       // 0 on public routes
  std::vector<std::string_view> pathParameters;  // the segments that match {} in the route

  /// Returns a query parameter, or an empty string if it is missing.
  std::string Get(std::string_view name) const;
  std::vector<std::string> GetAll(std::string_view name) const;

  // These throw ApiError if the value is not a number.
  std::int64_t GetNumber(std::string_view name) const { return ParseNumber(Get(name)); }
  std::optional<std::int64_t> FindNumber(std::string_view name) const;  // nothing if it is missing or empty
  static std::int64_t ParseNumber(std::string_view text);

  std::string_view Header(std::string_view name) const;
  std::string_view Game() const { return Header("Tarsel-Game-Type"); }  // from which the client sends the request
  bool IsFromDomino() const { return Game() == "Domino"; }
  const net::HttpContent& Content() const { return *_request.content; }

 private:
  const net::HttpRequest& _request;
  std::vector<std::pair<std::string, std::string>> _query;
};

/// Access rules and rate limit of a route.
struct RouteOptions {
  bool isPublic = false;      // needs no access token
  int callsPerMinute = 6000;  // per player or device
  bool hasCaptcha = false;    // solving a captcha allows one call beyond the limit
  std::size_t maxBodyBytes = 64 << 10;
  std::optional<bool> isPlayerAction{};  // whether players change something with it; by default, only with POST
};

inline constexpr RouteOptions PublicRoute{.isPublic = true};

/// Dispatches requests to their handlers. Rejects calls without a valid token or over the rate limit.
class Api {
 public:
  Api(ServiceSettings& settings, Sessions& sessions) : _settings(settings), _sessions(sessions) {}

  /// Adds a route under /api/v1, for example Add("POST /friends/{}", handler). The handler gets the Call and, if it
  /// takes a second argument, the parsed body. It returns a record, an optional record, a Reply or nothing, and throws
  /// ApiError to reject the call. The response to an empty optional has no body.
  template <class Handler>
  void Add(const std::string& route, const RouteOptions& options, Handler handler) {
    std::size_t path = route.find('/');
    AddAtRoot(route.substr(0, path) + "/api/v1" + route.substr(path), options, std::move(handler));
  }

  template <class Handler>
  void Add(const std::string& route, Handler handler) {
    Add(route, {}, std::move(handler));
  }

  /// Adds a route outside /api/v1.
  template <class Handler>
  void AddAtRoot(const std::string& route, const RouteOptions& options, Handler handler) {
    Register(route, options, Wrap(std::function(std::move(handler))));
  }

  net::Reply Handle(const net::HttpRequest& request);

  /// Returns the paths of all routes that let players change data, for a test that makes each of them fail.
  std::vector<std::string> GetPlayerActionPaths() const;

  /// Returns a single-use token that proves that a captcha was solved.
  std::string CreateCaptchaToken();

  std::string captchaKey;  // site key of the captcha that the client shows

  /// Returns the fault to inject into a request to this path, if any. Each call counts towards Fault::Times.
  std::optional<Fault> TakeSimulatedFault(std::string_view path);

 private:
  using Action = std::function<net::Reply(const Call&)>;

  struct Route {
    std::vector<std::string> parts;  // the method, then the segments of the path
    RouteOptions options;
    Action handler;
  };

  template <class Result>
  static Action Wrap(std::function<Result(const Call&)> handler) {
    return [handler = std::move(handler)](const Call& call) { return MakeReply([&] { return handler(call); }); };
  }

  template <class Result, class Body>
  static Action Wrap(std::function<Result(const Call&, Body)> handler) {
    return [handler = std::move(handler)](const Call& call) {
      auto body = json::FromText<std::remove_cvref_t<Body>>(call.Content().bytes, ApiFormat);
      if (!body) {
        throw ApiError({.status = 400, .body = json::ToText(data::ErrorResponse{"", body.error}, ApiFormat)});
      }
      return MakeReply([&] { return handler(call, *body); });
    };
  }

  template <class Function>
  static net::Reply MakeReply(Function run) {
    using Result = decltype(run());
    if constexpr (std::is_void_v<Result>) {
      run();
      return {};
    } else if constexpr (std::is_same_v<Result, net::Reply>) {
      return run();
    } else if constexpr (requires(Result result) { result.has_value(); }) {
      Result result = run();
      return result ? MakeReply([&] { return *result; }) : net::Reply();
    } else {
      return {.body = json::ToText(run(), ApiFormat), .headers = {{"Content-Type", "application/json; charset=utf-8"}}};
    }
  }

  void Register(const std::string& route, const RouteOptions& options, Action handler);
  net::Reply HandleWithoutFault(const net::HttpRequest& request);
  net::Reply Dispatch(const net::HttpRequest& request);

  /// Counts the call. Returns how often the caller has used the route in the current minute.
  int CountCall(const Route& route, const Call& call);

  /// Throws ApiError if the caller has exceeded the route's rate limit and hasn't solved a captcha.
  void CheckRateLimit(const Route& route, const Call& call);

  ServiceSettings& _settings;
  Sessions& _sessions;
  std::vector<Route> _routes;
  std::map<std::pair<const Route*, std::string>, int> _callCounts;  // in the current minute, by route and caller
  std::int64_t _currentMinute = 0;
  std::set<std::string, std::less<>> _captchaTokens;  // issued, but not used yet
};

}  // namespace service
