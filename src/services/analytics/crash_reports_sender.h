#pragma once

#include <filesystem>

#include "client.h"
#include "engine/core/scope.h"

namespace net {
class HttpClient;
}

namespace client {

class CrashReports;

/// Sends the crash reports stored on the device to `url`. Does nothing if `url` is empty.
class CrashReportsSender : public Service {
 public:
  explicit CrashReportsSender(std::string url) : _url(std::move(url)) {}

  void OnStart() override;

 private:
  static constexpr double SendIntervalSeconds = 60;

  Task<> SendPeriodically();
  Task<bool> Send(std::filesystem::path report);

  Inject<CrashReports> _crashReports;
  Inject<net::HttpClient> _http;
  std::string _url;
};

}  // namespace client
