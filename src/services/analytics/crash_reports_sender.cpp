#include "crash_reports_sender.h"

#include "engine/core/file.h"
#include "engine/net/http.h"
#include "runtime/crash_reports.h"

namespace client {

void CrashReportsSender::OnStart() {
  if (!_url.empty()) {
    Start(SendPeriodically());
  }
}

/// Sends all stored reports, and repeats this at regular intervals. If a report cannot be sent, stops until the next
/// round.
Task<> CrashReportsSender::SendPeriodically() {
  for (;;) {
    for (const std::filesystem::path& report : _crashReports->GetUnsentReports()) {
      if (!co_await Send(report)) {
        break;
      }
      std::error_code ignored;
      std::filesystem::remove(report, ignored);
    }
    co_await Delay(SendIntervalSeconds);
  }
}

Task<bool> CrashReportsSender::Send(std::filesystem::path report) {
  std::optional<std::string> text = ReadFile(report);
  if (!text) {
    co_return true;  // the report no longer exists
  }
  net::HttpResponse response =
      co_await _http->Send({.url = _url, .method = "POST", .content = net::HttpContent{.bytes = std::move(*text)}});
  constexpr int ContentTooLarge = 413;
  co_return response.status / 100 == 2 || response.status == ContentTooLarge;  // the latter will never be accepted
}

}  // namespace client
