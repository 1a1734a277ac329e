#include "api.h"

#include <algorithm>
#include <charconv>
#include <ranges>

#include "engine/core/random.h"
#include "engine/core/text.h"
#include "util/result_keys.h"

namespace service {

namespace {

std::vector<std::string_view> Split(std::string_view text, char separator) {
  std::vector<std::string_view> parts;
  while (!text.empty()) {
    std::size_t end = std::min(text.find(separator), text.size());
    parts.push_back(text.substr(0, end));
    text.remove_prefix(std::min(end + 1, text.size()));
  }
  return parts;
}

std::string PercentDecode(std::string_view text) {
  std::string decoded;
  for (std::size_t i = 0; i < text.size(); ++i) {
    unsigned char byte = 0;
    if (text[i] == '%' && i + 2 < text.size() &&
        std::from_chars(text.data() + i + 1, text.data() + i + 3, byte, 16).ptr == text.data() + i + 3) {
      decoded += static_cast<char>(byte);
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

/// Returns true if the path starts with `start`, in which {} matches any single segment.
bool MatchesPrefix(std::string_view path, std::string_view prefix) {
  std::size_t placeholder = prefix.find("{}");
  if (placeholder == std::string_view::npos || !path.starts_with(prefix.substr(0, placeholder))) {
    return path.starts_with(prefix);
  }
  return MatchesPrefix(path.substr(std::min(path.find('/', placeholder), path.size())), prefix.substr(placeholder + 2));
}

}  // namespace

Call::Call(const net::HttpRequest& request) : _request(request) {
  std::size_t query = request.url.find('?');
  if (query != std::string::npos) {
    for (std::string_view pair : Split(std::string_view(request.url).substr(query + 1), '&')) {
      std::size_t end = std::min(pair.find('='), pair.size());
      _query.emplace_back(PercentDecode(pair.substr(0, end)),
                          PercentDecode(pair.substr(std::min(end + 1, pair.size()))));
    }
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

std::string_view Call::Header(std::string_view name) const {
  auto found = std::ranges::find_if(_request.headers,
                                    [&](const auto& header) { return core::EqualsIgnoringCase(header.first, name); });
  return found == _request.headers.end() ? std::string_view() : found->second;
}

std::int64_t Call::ParseNumber(std::string_view text) {
  std::int64_t number = 0;
  auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
  if (error != std::errc() || end != text.data() + text.size()) {
    throw ApiError({.status = 400});
  }
  return number;
}

void Api::Register(const std::string& route, const RouteOptions& options, Action handler) {
  std::size_t path = route.find(' ');
  std::vector<std::string> parts{route.substr(0, path)};
  for (std::string_view part : Split(std::string_view(route).substr(path + 2), '/')) {
    parts.emplace_back(part);
  }
  _routes.push_back({std::move(parts), options, std::move(handler)});
}

net::Reply Api::Handle(const net::HttpRequest& request) {
  std::optional<Fault> fault = TakeFault(PathOf(request));
  if (fault && fault->Way > 0) {
    return {.delay = fault->Way, .getDelayedReply = [this, request] { return HandleWithoutFault(request); }};
  }
  net::Reply reply{.status = !fault ? 0 : fault->IsLost ? 200 : fault->Status};
  if (!reply.status) {
    reply = HandleWithoutFault(request);
  }
  if (fault) {
    reply.body = fault->Body.value_or(reply.body);
    reply.delay = fault->Delay;
    reply.isTruncated = fault->IsCut || fault->IsLost;
  }
  return reply;
}

net::Reply Api::HandleWithoutFault(const net::HttpRequest& request) {
  try {
    return Dispatch(request);
  } catch (const ApiError& error) {
    return error.reply;
  }
}

std::optional<Fault> Api::TakeFault(std::string_view path) {
  auto fault = std::ranges::find_if(
      _settings.Faults, [path](const Fault& fault) { return fault.Times != 0 && MatchesPrefix(path, fault.Path); });
  if (fault == _settings.Faults.end() || path.starts_with("/control")) {
    return std::nullopt;
  }
  --fault->Times;
  return *fault;
}

net::Reply Api::Dispatch(const net::HttpRequest& request) {
  std::string_view path = PathOf(request);
  std::vector<std::string_view> parts = Split(path.substr(1), '/');
  parts.insert(parts.begin(), request.method);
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
    call.player = _sessions.Authenticate(authorization.substr(authorization.find(' ') + 1)).Player;
  }
  CheckRateLimit(*route, call);
  return route->handler(call);
}

void Api::CheckRateLimit(const Route& route, const Call& call) {
  std::int64_t minute = _settings.NowSeconds() / 60;
  if (std::exchange(_currentMinute, minute) != minute) {
    _callCounts.clear();
  }
  std::string caller = call.player ? std::to_string(call.player) : std::string(call.Header("Quarn-Fingerprint"));
  int count = ++_callCounts[std::to_string(&route - _routes.data()) + ' ' + caller];
  const RouteOptions& limits = route.options;
  if (count <= limits.callsPerMinute && !(limits.hasCaptcha && _settings.IsCaptchaNeeded)) {
    return;
  }
  auto captcha = _captchaTokens.find(call.Header("Quarn-Captcha"));
  if (captcha == _captchaTokens.end() || !limits.hasCaptcha) {
    ApiError error(client::ResultKeys::RateLimitExceeded, 429);
    if (limits.hasCaptcha) {
      error.reply.headers = {{"Quarn-Captcha-SiteKey", captchaKey}};
    }
    throw error;
  }
  _captchaTokens.erase(captcha);
}

std::vector<std::string> Api::WritePaths() const {
  std::vector<std::string> paths;
  for (const Route& route : _routes) {
    if (route.options.isWrite.value_or(route.parts[0] == "POST") && route.parts[1] != "control") {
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
