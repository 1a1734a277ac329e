#include "rest_http_client.h"

#include "engine/core/log.h"
#include "engine/json/enumerator.h"
#include "quarn_headers.h"
#include "runtime/app_runtime_config.h"
#include "runtime/fingerprint.h"
#include "url.h"

namespace client {

namespace {

/// The error key for each net::HttpFailure. Not the enumerator's name, because ResultsPresets.json refers to the keys.
constexpr const char* FailureNames[] = {"None",           "MalformedRequest", "NoConnection",   "CertificateNotTrusted",
                                        "ConnectTimeout", "Timeout",          "AnswerTooLarge", "ConnectionBroken"};

/// Parses an error response. Returns an empty T if the body can't be parsed, for example because it is a proxy's error
/// page.
template <class T>
T ParseError(const std::string& body) {
  auto error = json::FromText<T>(body, json::RestResponses);
  return error ? std::move(*error) : T();
}

RequestResult ResultOf(const net::HttpResponse& response) {
  switch (response.failure) {
    case net::HttpFailure::None:
      break;
    case net::HttpFailure::ConnectTimeout:
    case net::HttpFailure::Timeout:
      return RequestResult::CreateTimeout();
    default:
      return RequestResult::CreateNoConnection(
          {.Key = FailureNames[static_cast<int>(response.failure)], .Message = response.error});
  }
  if (response.status >= 500) {
    return RequestResult::CreateServerError();
  }
  switch (response.status) {
    case 400:
      return RequestResult::CreateBadRequest(ParseError<data::ErrorResponse>(response.body));
    case 401:
      return RequestResult::CreateUnauthorized();
    case 403:
      return RequestResult::CreatePlayerForbidden(ParseError<data::PlayerForbidResponse>(response.body));
    case 404:
      return RequestResult::CreateNotFound();
    case 429: {
      std::string siteKey(response.Header(QuarnHeaders::CaptchaSiteKey));
      return siteKey.empty() ? RequestResult::CreateRateLimitExceeded()
                             : RequestResult::CreateRateLimitExceededWithCaptcha(std::move(siteKey));
    }
    default:
      // A redirect that was not followed counts as an error, because the server has not handled the request.
      return response.status >= 300 ? RequestResult::CreateClientError(ParseError<data::ErrorResponse>(response.body))
                                    : RequestResult::CreateSuccess();
  }
}

/// Leaves rejections and timeouts to RestService::LogResponse, which knows how serious they are.
void LogHttpResponse(const std::string& requestLine, const net::HttpResponse& response) {
  using enum net::HttpFailure;
  bool isTimeout = response.failure == ConnectTimeout || response.failure == Timeout;
  bool isRejection = response.status >= 400 && response.status < 500;
  if (isTimeout || isRejection) {
    return;
  }
  if (response.failure != None) {
    LogError("Exception in SendRequestAsync: {0}", response.error);
  } else if (response.status >= 500) {
    LogError("Response {0} - {1}", requestLine, response.status);
  } else {
    LogInfo("Response {0} - {1}", requestLine, response.status);
  }
}

std::string HostOf(const std::string& url) {
  std::size_t begin = url.find("://") + 3;
  return url.substr(begin, url.find_first_of("/?#", begin) - begin);
}

}  // namespace

Task<RestResponse> RestHttpClient::Send(RestRequest request, CancellationToken token) {
  net::HttpRequest httpRequest{.url = std::move(request.url), .method = std::move(request.method)};
  if (!request.authorization.empty()) {
    httpRequest.headers.emplace_back("Authorization", std::move(request.authorization));
  }
  if (_config->IsApiHost(HostOf(httpRequest.url))) {  // don't identify the device to other servers
    httpRequest.headers.emplace_back(QuarnHeaders::Fingerprint, _fingerprint->GetDeviceId());
    httpRequest.headers.emplace_back(QuarnHeaders::HardwareFingerprint, _fingerprint->GetFingerprint());
  }
  std::ranges::move(request.headers, std::back_inserter(httpRequest.headers));
  if (!request.form.empty()) {
    httpRequest.content = net::MakeForm(request.form);
  } else if (request.body) {
    httpRequest.content = net::HttpContent{.bytes = std::move(*request.body)};
  }
  std::string requestLine = request.isLogged ? httpRequest.method + ' ' + RedactUrl(httpRequest.url) : "";
  if (request.isLogged) {
    LogInfo("Request {0}", requestLine);
  }
  try {
    net::HttpResponse response = co_await _http->Send(std::move(httpRequest), token);
    if (request.isLogged) {
      LogHttpResponse(requestLine, response);
    }
    RequestResult result = ResultOf(response);
    // In these cases, the server may have handled the request although there is no valid response.
    bool isGatewayError = response.status == 502 || response.status == 504;
    result.IsOutcomeUnknown = response.HasFailedAfterConnecting() || isGatewayError;
    co_return {std::move(result), std::move(response.body), response.status};
  } catch (const OperationCancelled&) {
    co_return {RequestResult::CreateCancelled(), ""};
  }
}

net::HttpSettings MakeHttpSettings(const AppRuntimeConfig& config, std::string userAgent) {
  const std::string& certificate = config.TrustedCertificate();  // of the local service, if the client uses it
  return {.headers = {{QuarnHeaders::Environment, config.GetEnvironmentName()},
                      {QuarnHeaders::Version, AppRuntimeConfig::GetVersion()},
                      {QuarnHeaders::GameType, std::string(json::NameOf(config.Environment().Game))},
                      {"User-Agent", std::move(userAgent)}},
          .selfSignedServer =
              certificate.empty() ? net::SelfSignedServer() : net::SelfSignedServer{"localhost", certificate}};
}

}  // namespace client
