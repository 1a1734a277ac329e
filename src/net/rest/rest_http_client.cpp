#include "rest_http_client.h"

#include "engine/core/log.h"
#include "engine/json/enumerator.h"
#include "quarn_headers.h"
#include "runtime/app_runtime_config.h"
#include "runtime/fingerprint.h"
#include "url.h"

namespace client {

namespace {

constexpr const char* FailureNames[] = {"None",           "MalformedRequest", "NoConnection",   "CertificateNotTrusted",
                                        "ConnectTimeout", "Timeout",          "AnswerTooLarge", "ConnectionBroken"};

/// Gives an empty error where the answer is something else, as a page of a proxy.
template <class T>
T ReadError(const std::string& body) {
  auto error = json::FromText<T>(body, json::RestAnswers);
  return error ? std::move(*error) : T();
}

RequestResult ResultOf(const net::HttpAnswer& answer) {
  switch (answer.failure) {
    case net::HttpFailure::None:
      break;
    case net::HttpFailure::ConnectTimeout:
    case net::HttpFailure::Timeout:
      return RequestResult::CreateTimeout();
    default:
      return RequestResult::CreateUnanswered(
          {.Key = FailureNames[static_cast<int>(answer.failure)], .Message = answer.error});
  }
  if (answer.status >= 500) {
    return RequestResult::CreateServerError();
  }
  switch (answer.status) {
    case 400:
      return RequestResult::CreateBadRequest(ReadError<data::ErrorResponse>(answer.body));
    case 401:
      return RequestResult::CreateUnauthorized();
    case 403:
      return RequestResult::CreatePlayerForbidden(ReadError<data::PlayerForbidResponse>(answer.body));
    case 404:
      return RequestResult::CreateNotFound();
    case 429: {
      std::string siteKey(answer.Header(QuarnHeaders::CaptchaSiteKey));
      return siteKey.empty() ? RequestResult::CreateRateLimitExceeded()
                             : RequestResult::CreateRateLimitExceededWithCaptcha(std::move(siteKey));
    }
    default:
      // Also where it leads elsewhere: then nothing has been done.
      return answer.status >= 300 ? RequestResult::CreateClientError(ReadError<data::ErrorResponse>(answer.body))
                                  : RequestResult::CreateSuccess();
  }
}

/// Refusals are left to those who know what they mean. `call` has the method and the address.
void LogAnswer(const std::string& call, const net::HttpAnswer& answer) {
  bool isTimeout = answer.failure == net::HttpFailure::ConnectTimeout || answer.failure == net::HttpFailure::Timeout;
  if (answer.failure == net::HttpFailure::None && answer.status < 400) {
    LogInfo("Response {0} - {1}", call, answer.status);
  } else if (answer.status >= 500) {
    LogError("Response {0} - {1}", call, answer.status);
  } else if (answer.failure != net::HttpFailure::None && !isTimeout) {
    LogError("Exception in SendRequestAsync: {0}", answer.error);
  }
}

std::string HostOf(const std::string& url) {
  std::size_t begin = url.find("://") + 3;
  return url.substr(begin, url.find_first_of("/?#", begin) - begin);
}

}  // namespace

Task<RestAnswer> RestHttpClient::Send(RestRequest request, CancellationToken token) {
  net::HttpRequest sent{.url = std::move(request.url), .method = std::move(request.method)};
  if (!request.authorization.empty()) {
    sent.headers.emplace_back("Authorization", std::move(request.authorization));
  }
  if (_config->IsApiHost(HostOf(sent.url))) {  // nobody else may learn by what this device signs in
    sent.headers.emplace_back(QuarnHeaders::Fingerprint, _fingerprint->GetDeviceId());
    sent.headers.emplace_back(QuarnHeaders::HardwareFingerprint, _fingerprint->GetFingerprint());
  }
  std::ranges::move(request.headers, std::back_inserter(sent.headers));
  if (!request.form.empty()) {
    sent.content = net::MakeForm(request.form);
  } else if (request.body) {
    sent.content = net::HttpContent{.bytes = std::move(*request.body)};
  }
  std::string call = request.isLogged ? sent.method + ' ' + ForLog(sent.url) : "";
  if (request.isLogged) {
    LogInfo("Request {0}", call);
  }
  try {
    net::HttpAnswer answer = co_await _http->Send(std::move(sent), token);
    if (request.isLogged) {
      LogAnswer(call, answer);
    }
    RequestResult result = ResultOf(answer);
    bool isProxyAlone = answer.status == 502 || answer.status == 504;  // which does not know what the server has done
    result.MayBeDone = answer.failure > net::HttpFailure::ConnectTimeout || isProxyAlone;
    co_return {std::move(result), std::move(answer.body), answer.status};
  } catch (const OperationCancelled&) {
    co_return {RequestResult::CreateCancelled(), ""};
  }
}

net::HttpSettings MakeHttpSettings(const AppRuntimeConfig& config, std::string userAgent) {
  const std::string& certificate = config.TrustedCertificate();
  return {.headers = {{QuarnHeaders::Environment, config.GetEnvironmentName()},
                      {QuarnHeaders::Version, AppRuntimeConfig::GetVersion()},
                      {QuarnHeaders::GameType, std::string(json::NameOf(config.Environment().Game))},
                      {"User-Agent", std::move(userAgent)}},
          .trusted = certificate.empty() ? net::TrustedHost() : net::TrustedHost{"localhost", certificate}};
}

}  // namespace client
