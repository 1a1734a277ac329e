#include "crash_reports_sender.h"

#include "engine/core/file.h"
#include "engine/net/http.h"
#include "runtime/crash_reports.h"

namespace client {

void CrashReportsSender::OnStart() {
  if (!_url.empty()) {
    Start(SendFromTimeToTime());
  }
}

/// A report that nobody has taken stays for the next round, with all after it.
Task<> CrashReportsSender::SendFromTimeToTime() {
  for (;;) {
    for (const std::filesystem::path& report : _crashReports->Waiting()) {
      if (!co_await Send(report)) {
        break;
      }
      std::error_code isGone;
      std::filesystem::remove(report, isGone);
    }
    co_await Delay(SecondsBetweenRounds);
  }
}

Task<bool> CrashReportsSender::Send(std::filesystem::path report) {
  std::optional<std::string> text = ReadFile(report);
  if (!text) {
    co_return true;
  }
  net::HttpAnswer answer =
      co_await _http->Send({.url = _url, .method = "POST", .content = net::HttpContent{.bytes = std::move(*text)}});
  co_return answer.status / 100 == 2;
}

}  // namespace client
