/*
 * Matches HTTP requests to registered routes and runs their handlers, and can simulate faults on
 * the way. Handle looks for a fault first; where the request goes through, HandleWithoutFault
 * calls Dispatch and turns a thrown ApiError into its reply. Dispatch finds the route, checks the
 * body size, builds a Call, signs the player in unless the route is public, checks the rate limit
 * and only then runs the handler. Call counts, captcha tokens and the remaining uses of a fault
 * last from one request to the next.
 */
#include "api.h"

#include <algorithm>
#include <charconv>
#include <ranges>

#include "engine/core/random.h"
#include "engine/core/text.h"
#include "util/result_keys.h"

namespace service {

namespace {

// The parts are views into the text. An empty part in the middle counts, one at the end doesn't:
// "a//b" gives "a", "" and "b", but "a/" only "a".
std::vector<std::string_view> Split(std::string_view text, char separator) {
  std::vector<std::string_view> parts;
  while (!text.empty()) {
    std::size_t end = std::min(text.find(separator), text.size());
    parts.push_back(text.substr(0, end));
    text.remove_prefix(std::min(end + 1, text.size()));
  }
  return parts;
}

/// Returns nothing unless the text consists of two hexadecimal digits.
std::optional<char> ParseHexByte(std::string_view text) {
  // Unsigned, because values from 0x80 up don't fit into a signed char. The comparison with the
  // end refuses "4g", where parsing stops after one digit.
  unsigned char byte = 0;
  const char* end = text.data() + text.size();
  bool isValid = text.size() == 2 && std::from_chars(text.data(), end, byte, 16).ptr == end;
  return isValid ? std::optional(static_cast<char>(byte)) : std::nullopt;
}

/// Leaves invalid escape sequences unchanged.
std::string PercentDecode(std::string_view text) {
  std::string decoded;
  for (std::size_t i = 0; i < text.size(); ++i) {
    std::optional<char> escapedByte = text[i] == '%' ? ParseHexByte(text.substr(i + 1, 2)) : std::nullopt;
    if (escapedByte) {
      decoded += *escapedByte;
      i += 2;
    } else {
      decoded += text[i] == '+' ? ' ' : text[i];
    }
  }
  return decoded;
}

std::string_view PathOf(const net::HttpRequest& request) {
  return std::string_view(request.url).substr(0, request.url.find('?'));
}

bool MatchesSegment(const std::string& pattern, std::string_view segment) {
  return pattern == "{}" || pattern == segment;
}

/// Returns true if the path starts with `prefix`, in which {} matches any single segment.
bool MatchesPrefix(std::string_view path, std::string_view prefix) {
  std::size_t placeholderStart = prefix.find("{}");
  if (placeholderStart == std::string_view::npos) {
    return path.starts_with(prefix);
  }
  if (!path.starts_with(prefix.substr(0, placeholderStart))) {
    return false;
  }
  // For the path /friends/7/gift and the prefix /friends/{}/gift, the segment 7 ends at index 10,
  // and /gift is left on both sides. Without another slash, the segment reaches to the end of the
  // path.
  std::size_t segmentEnd = std::min(path.find('/', placeholderStart), path.size());
  std::string_view remainingPath = path.substr(segmentEnd);
  std::string_view remainingPrefix = prefix.substr(placeholderStart + 2);
  return MatchesPrefix(remainingPath, remainingPrefix);
}

}  // namespace

Call::Call(const net::HttpRequest& request) : _request(request) {
  std::size_t queryStart = request.url.find('?');
  if (queryStart == std::string::npos) {
    return;
  }
  // Splitting comes before decoding, so an escaped & or = stays part of its value. Repeated names
  // are kept in their order, and a name without = gets an empty value.
  for (std::string_view parameter : Split(std::string_view(request.url).substr(queryStart + 1), '&')) {
    std::size_t nameEnd = std::min(parameter.find('='), parameter.size());
    std::size_t valueStart = std::min(nameEnd + 1, parameter.size());
    _query.emplace_back(PercentDecode(parameter.substr(0, nameEnd)), PercentDecode(parameter.substr(valueStart)));
  }
}

std::string Call::Get(std::string_view name) const {
  std::vector<std::string> values = GetAll(name);
  return values.empty() ? "" : values.front();
}

std::vector<std::string> Call::GetAll(std::string_view name) const {
  std::vector<std::string> values;
  for (const auto& [key, value] : _query) {
    if (key == name) {
      values.push_back(value);
    }
  }
  return values;
}

std::optional<std::int64_t> Call::FindNumber(std::string_view name) const {
  std::string text = Get(name);
  // An absent or empty parameter gives nothing, but a malformed one throws.
  return text.empty() ? std::nullopt : std::optional(ParseNumber(text));
}

std::string_view Call::Header(std::string_view name) const {
  auto found = std::ranges::find_if(_request.headers,
                                    [&](const auto& header) { return core::EqualsIgnoringCase(header.first, name); });
  return found == _request.headers.end() ? std::string_view() : found->second;
}

std::int64_t Call::ParseNumber(std::string_view text) {
  std::int64_t number = 0;
  auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
  // The whole text must be one number that fits: "12a", " 12" and an overflow all end in status
  // 400.
  if (error != std::errc() || end != text.data() + text.size()) {
    throw ApiError({.status = 400});
  }
  return number;
}

void Api::Register(const std::string& route, const RouteOptions& options, Action handler) {
  std::size_t methodEnd = route.find(' ');
  // The method becomes the first part, as in Dispatch, so "POST /a/{}" is stored as "POST", "a"
  // and "{}".
  std::vector<std::string> parts{route.substr(0, methodEnd)};
  std::string_view path = std::string_view(route).substr(methodEnd + 2);  // without the leading slash
  for (std::string_view segment : Split(path, '/')) {
    parts.emplace_back(segment);
  }
  _routes.push_back({std::move(parts), options, std::move(handler)});
}

net::Reply Api::Handle(const net::HttpRequest& request) {
  std::optional<Fault> fault = TakeSimulatedFault(PathOf(request));
  if (!fault) {
    return HandleWithoutFault(request);
  }
  if (fault->RequestDelay > 0) {  // can't be combined with other faults
    // The lambda holds a copy of the request, because it runs after this call has returned.
    return {.delay = fault->RequestDelay,
            .handleDelayedRequest = [this, request] { return HandleWithoutFault(request); }};
  }
  if (fault->IsRequestLost) {
    return {.delay = fault->ReplyDelay, .isTruncated = true};  // the connection closes without a valid response
  }
  // A simulated status stands in for the whole call, so the handler doesn't run. With a body alone
  // the handler does run, and only its text is replaced.
  net::Reply reply = fault->Status ? net::Reply{.status = fault->Status} : HandleWithoutFault(request);
  if (fault->Body) {
    reply.body = *fault->Body;
  }
  reply.delay = fault->ReplyDelay;
  reply.isTruncated = fault->IsReplyTruncated;
  return reply;
}

net::Reply Api::HandleWithoutFault(const net::HttpRequest& request) {
  try {
    return Dispatch(request);
  } catch (const ApiError& error) {
    return error.reply;
  }
}

std::optional<Fault> Api::TakeSimulatedFault(std::string_view path) {
  if (path.starts_with("/control")) {
    return std::nullopt;  // otherwise, a fault for all paths could not be ended
  }
  auto applies = [path](const Fault& fault) {
    bool isUsedUp = fault.Times == 0;
    return !isUsedUp && MatchesPrefix(path, fault.Path);
  };
  // The first fault that fits wins. Once it is used up, a later one for the same path can apply.
  auto fault = std::ranges::find_if(_settings.Faults, applies);
  if (fault == _settings.Faults.end()) {
    return std::nullopt;
  }
  --fault->Times;  // a negative number means no limit, and stays negative
  return *fault;
}

net::Reply Api::Dispatch(const net::HttpRequest& request) {
  std::vector<std::string_view> parts = Split(PathOf(request).substr(1), '/');
  parts.insert(parts.begin(), request.method);
  // The first match in order of registration wins, so a route with a fixed segment must be
  // registered before one with {} in that place.
  auto route = std::ranges::find_if(
      _routes, [&](const Route& route) { return std::ranges::equal(route.parts, parts, MatchesSegment); });
  if (route == _routes.end()) {
    return {.status = 404};
  }
  if (request.content->bytes.size() > route->options.maxBodyBytes) {
    return {.status = 413};
  }
  Call call(request);
  for (std::size_t i = 0; i < parts.size(); ++i) {
    if (route->parts[i] == "{}") {
      call.pathParameters.push_back(parts[i]);
    }
  }
  if (!route->options.isPublic) {
    std::string_view authorization = call.Header("Authorization");
    // Without a space, npos + 1 wraps to 0, and the whole header is taken as the token.
    std::string_view token = authorization.substr(authorization.find(' ') + 1);  // follows "Bearer"
    call.player = _sessions.Authenticate(token).Player;
  }
  // Comes after signing in, because calls are counted by player, and before the handler, so that a
  // refused call doesn't reach it.
  CheckRateLimit(*route, call);
  return route->handler(call);
}

int Api::CountCall(const Route& route, const Call& call) {
  std::int64_t minute = _settings.NowSeconds() / 60;
  // Counts belong to one minute of the clock. Clearing them when it changes also keeps old callers
  // from piling up in the map.
  if (_currentMinute != minute) {
    _currentMinute = minute;
    _callCounts.clear();
  }
  std::string caller = call.player ? std::to_string(call.player) : std::string(call.Header("Quarn-Fingerprint"));
  return ++_callCounts[{&route, caller}];
}

void Api::CheckRateLimit(const Route& route, const Call& call) {
  const RouteOptions& options = route.options;
  int callsThisMinute = CountCall(route, call);
  bool isCaptchaForced = options.hasCaptcha && _settings.IsCaptchaNeeded;
  // If callsPerMinute is 5, the sixth call within a minute is the first above the limit.
  if (callsThisMinute <= options.callsPerMinute && !isCaptchaForced) {
    return;
  }
  ApiError error(client::ResultKeys::RateLimitExceeded, 429);
  if (!options.hasCaptcha) {
    throw error;
  }
  // Erasing the token makes it good for one call only.
  bool isCaptchaSolved = _captchaTokens.erase(std::string(call.Header("Quarn-Captcha"))) > 0;
  if (!isCaptchaSolved) {
    // Makes the client show a captcha, and repeat the call with a token for it.
    error.reply.headers = {{"Quarn-Captcha-SiteKey", captchaKey}};
    throw error;
  }
}

std::vector<std::string> Api::GetPlayerActionPaths() const {
  std::vector<std::string> paths;
  // Without an explicit choice, a POST counts as an action. A {} stays in the path as it is. Each
  // route needs a segment after the method, because parts[1] is read.
  for (const Route& route : _routes) {
    const std::string& method = route.parts[0];
    const std::string& firstSegment = route.parts[1];
    bool isPlayerAction = route.options.isPlayerAction.value_or(method == "POST");
    bool isControl = firstSegment == "control";
    if (isPlayerAction && !isControl) {
      std::string& path = paths.emplace_back();
      for (const std::string& part : route.parts | std::views::drop(1)) {
        path += '/' + part;
      }
    }
  }
  return paths;
}

std::string Api::CreateCaptchaToken() { return *_captchaTokens.insert(core::NewId()).first; }

}  // namespace service
