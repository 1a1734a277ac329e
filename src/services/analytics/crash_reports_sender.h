#pragma once

#include <filesystem>

#include "client.h"
#include "engine/core/scope.h"

namespace net {
class HttpClient;
}

namespace client {

class CrashReports;

/// Sends the reports that wait on the device to where the build profile says, if it names a place.
class CrashReportsSender : public Service {
 public:
  explicit CrashReportsSender(std::string url) : _url(std::move(url)) {}

  void OnStart() override;

 private:
  static constexpr double SecondsBetweenRounds = 60;

  Task<> SendFromTimeToTime();
  Task<bool> Send(std::filesystem::path report);

  Inject<CrashReports> _crashReports;
  Inject<net::HttpClient> _http;
  std::string _url;
};

}  // namespace client
