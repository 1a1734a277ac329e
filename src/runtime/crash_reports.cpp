/*
 * Turns logged errors and sampled transactions into JSON files in one folder. A log line of level
 * Error or above passes the harmless-error filter, the cooldown and the random sample before a
 * report is saved, and then becomes a breadcrumb for later reports. The methods that need _mutex
 * lock it themselves, and it is not recursive, so they must not be called while it is held.
 * UpdateCrashContext is the exception: it does not lock, and SetUser calls it under the lock.
 */
#include "crash_reports.h"

#include <fmt/format.h>

#include <algorithm>
#include <chrono>

#include "crash_handler.h"
#include "engine/core/file.h"
#include "engine/json/enumerator.h"
#include "engine/json/json.h"

namespace client {

namespace {

constexpr double RepeatCooldownSeconds = 60;
constexpr std::size_t MaxTrackedLines = 200;
constexpr std::size_t MaxReports = 20;

/// Fields common to all reports.
struct ReportContext {
  std::string Environment;
  std::string Release;
  std::string User;

  JSON(Environment, Release, User)
};

struct Report : ReportContext {
  std::int64_t Timestamp = 0;  // in milliseconds
  std::string Message;
  std::vector<std::string> Breadcrumbs;

  JSON(Base<ReportContext>(this), Timestamp, Message, Breadcrumbs)
};

struct Trace {
  std::string Name;
  bool IsGood = false;
  std::map<std::string, std::string> Tags;
  std::map<std::string, double> Spans;  // in seconds

  JSON(Name, IsGood, Tags, Spans)
};

// Counts from the first call, not from the launch. The steady clock keeps cooldowns correct when
// the system time is changed.
double SecondsSinceStart() {
  static const auto Start = std::chrono::steady_clock::now();
  return std::chrono::duration<double>(std::chrono::steady_clock::now() - Start).count();
}

std::int64_t TimestampMs() {
  using namespace std::chrono;
  return duration_cast<milliseconds>(system_clock::now().time_since_epoch()).count();
}

bool IsHarmlessError(std::string_view line) {
  auto has = [&](std::string_view part) { return line.find(part) != std::string_view::npos; };
  // Both parts must occur in the line, so other reconnect messages and other closed connections
  // are still reported.
  return has("LobbySocketService reconnect") && has("Connection closed unexpectedly");
}

}  // namespace

// High needs both enough memory and enough graphics memory, while Mid needs only one of its two
// conditions. For example, 8000 MB with 1000 MB of graphics memory is Mid, and so is 3000 MB with
// 8 processors.
DeviceTier GetDeviceTier(int memoryMegabytes, int processorCount, int graphicsMegabytes) {
  constexpr int MidMemoryMegabytes = 4000;
  constexpr int MidProcessorCount = 4;  // enough for the Mid tier, even with less memory
  constexpr int HighMemoryMegabytes = 6300;
  constexpr int HighGraphicsMegabytes = 2000;
  if (memoryMegabytes >= HighMemoryMegabytes && graphicsMegabytes >= HighGraphicsMegabytes) {
    return DeviceTier::High;
  }
  bool isMid = memoryMegabytes >= MidMemoryMegabytes || processorCount >= MidProcessorCount;
  return isMid ? DeviceTier::Mid : DeviceTier::Low;
}

// Leaves Environment, Release and Summary at their defaults. Mid devices sample 5% of errors but
// no transactions, because TracesSampleRate stays 0.
CrashReportOptions CrashReportOptions::For(DeviceTier tier) {
  switch (tier) {
    case DeviceTier::Low:
      return {.IsEnabled = false};
    case DeviceTier::Mid:
      return {.MaxBreadcrumbs = 10, .SampleRate = 0.05f};
    case DeviceTier::High:
      return {.MaxBreadcrumbs = 25, .SampleRate = 0.1f, .TracesSampleRate = 0.01f};
  }
  return {};
}

/// Developers can log this text with the debug panel. It also lists the features that this client never uses.
std::string CrashReportOptions::ToSummary(const ReportingDevice& device, const std::string& url) const {
  // The empty braces are filled in argument order, so a new line needs its argument at the same
  // position. The named argument can be used repeatedly without shifting the others.
  return fmt::format(
      "=== Sentry Runtime Configuration ===\nEnabled: {enabled}\nDSN: {}\nEnvironment: {}\nRelease: {}\n"
      "--- Device ---\nTier: {}\nRAM: {} MB\nCPU Cores: {}\nGPU: {} ({} MB)\n"
      "--- Sampling ---\nSampleRate: {}\nTracesSampleRate: {}\n"
      "--- Attachments ---\nAttachScreenshot: False\nAttachViewHierarchy: False\nAttachStacktrace: False\n"
      "--- Breadcrumbs ---\nMaxBreadcrumbs: {}\n"
      "BreadcrumbsForLog: False\nBreadcrumbsForWarning: False\nBreadcrumbsForError: {enabled}\n"
      "--- Structured Logs ---\n"
      "StructuredLogWarning: False\nStructuredLogError: {enabled}\nStructuredLogException: {enabled}\n"
      "--- Traces ---\nAutoStartupTraces: False\nAutoSceneLoadTraces: False\n"
      "--- Other ---\nSendDefaultPii: False\nIsEditor: False",
      url, Environment, Release, json::NameOf(device.Tier()), device.MemoryMegabytes, device.Processors,
      device.Graphics, device.GraphicsMegabytes, SampleRate, TracesSampleRate, MaxBreadcrumbs,
      fmt::arg("enabled", IsEnabled ? "True" : "False"));
}

CrashReports::CrashReports(CrashReportOptions options, std::filesystem::path folder)
    : _options(std::move(options)),
      _folder(std::move(folder)),
      _log([this](LogLevel level, std::string_view line) { OnLog(level, line); }) {
  DeleteOldestReports();
  UpdateCrashContext();
}

/// If error reports are disabled, sets an empty context, so that CrashHandler does not write crash reports either.
void CrashReports::UpdateCrashContext() const {
  std::string context = json::ToText(ReportContext{_options.Environment, _options.Release, _user}, json::Plain);
  // CrashHandler puts its own braces around these members and appends further ones. It discards a
  // text of 1000 characters or more, which would turn crash reports off.
  std::string members = context.substr(1, context.size() - 2);  // without the braces
  CrashHandler::SetContext(_options.IsEnabled ? members : "");
}

void CrashReports::SetUser(std::string playerId) {
  // Also keeps two threads from calling CrashHandler::SetContext at the same time, which it does
  // not allow.
  std::lock_guard lock(_mutex);
  _user = std::move(playerId);
  UpdateCrashContext();
}

void CrashReports::AddBreadcrumb(std::string_view text) {
  std::lock_guard lock(_mutex);
  _breadcrumbs.emplace_back(text);
  // Adding before removing also works for a limit of 0: the new line is dropped at once.
  if (_breadcrumbs.size() > _options.MaxBreadcrumbs) {
    _breadcrumbs.pop_front();
  }
}

/// Returns false if the same line started a cooldown less than a minute ago.
bool CrashReports::TryStartCooldown(const std::string& line) {
  double now = SecondsSinceStart();
  auto isCoolingDown = [now](double lastReportTime) { return now - lastReportTime < RepeatCooldownSeconds; };
  std::lock_guard lock(_mutex);
  // A new line is stored with the current time and skips the cooldown check. A known line gets a
  // new time only after its cooldown has ended, so an error that repeats constantly can still pass
  // once a minute.
  auto [entry, isNew] = _lastReportTimes.try_emplace(line, now);
  if (!isNew && isCoolingDown(entry->second)) {
    return false;
  }
  entry->second = now;
  // Removes only expired entries, so the map can exceed the limit while more than 200 different
  // lines are cooling down. The current line stays, as its time was just set.
  if (_lastReportTimes.size() > MaxTrackedLines) {
    std::erase_if(_lastReportTimes, [&](const auto& tracked) { return !isCoolingDown(tracked.second); });
  }
  return true;
}

void CrashReports::OnLog(LogLevel level, std::string_view line) {
  if (!_options.IsEnabled || level < LogLevel::Error) {
    return;
  }
  std::string message(line);
  // The order matters: the cooldown starts before the sample is drawn, so a line that is not
  // sampled gets no second chance within the minute.
  if (!IsHarmlessError(message) && TryStartCooldown(message) && IsSampled(_options.SampleRate)) {
    SaveReport(MakeReport(message));
  }
  // Added after the report is made, so a report does not repeat its own message as a breadcrumb.
  // Harmless and repeated errors are added too.
  AddBreadcrumb(line);
}

/// Returns true at random. `rate` is the probability, from 0 to 1.
bool CrashReports::IsSampled(float rate) {
  std::lock_guard lock(_mutex);
  return _random.Number(0, 1) < rate;
}

std::string CrashReports::MakeReport(const std::string& message) {
  std::unique_lock lock(_mutex);
  Report report{{_options.Environment, _options.Release, _user},
                TimestampMs(),
                message,
                {_breadcrumbs.begin(), _breadcrumbs.end()}};
  // Everything shared has been copied into the report, so other threads need not wait for the
  // conversion to JSON.
  lock.unlock();
  return json::ToText(report, json::Plain);
}

/// Ignores disk errors, because logging one would create another report. The file names sort in chronological order,
/// even if there are several reports in a millisecond or the clock is set back.
void CrashReports::SaveReport(const std::string& report) {
  std::unique_lock lock(_mutex);
  // If the last id is 5000 and the clock now says 4990, the new id is 5001.
  _lastReportId = std::max(_lastReportId + 1, TimestampMs());
  std::string name = std::to_string(_lastReportId) + "-" + NewId() + ".json";  // in case two clients share the folder
  lock.unlock();
  try {
    WriteFile(_folder / name, report);
    DeleteOldestReports();
  } catch (const std::exception&) {
  }
}

void CrashReports::DeleteOldestReports() const {
  std::vector<std::filesystem::path> reports = GetUnsentReports();
  // With 23 files, this removes the first three. Crash reports count towards the limit as well,
  // but sort last because digits come before letters.
  for (std::size_t i = 0; i + MaxReports < reports.size(); ++i) {
    std::error_code ignored;
    std::filesystem::remove(reports[i], ignored);
  }
}

std::vector<std::filesystem::path> CrashReports::GetUnsentReports() const {
  std::vector<std::filesystem::path> reports;
  std::error_code ignored;
  // If the folder cannot be opened, the error code makes the loop run zero times instead of
  // throwing.
  for (const auto& file : std::filesystem::directory_iterator(_folder, ignored)) {
    reports.push_back(file.path());
  }
  std::ranges::sort(reports);
  return reports;
}

CrashReports::Transaction CrashReports::StartTransaction(std::string name) {
  bool isSampled = _options.IsEnabled && IsSampled(_options.TracesSampleRate);
  // A transaction that is not sampled gets a null pointer, which turns its methods into no-ops, so
  // callers need not check. A sampled one must not outlive this object.
  return {isSampled ? this : nullptr, std::move(name)};
}

void CrashReports::Transaction::SetTag(const std::string& key, const std::string& value) {
  if (_reports) {
    _tags[key] = value;
  }
}

void CrashReports::Transaction::AddSpan(const std::string& name, double seconds) {
  if (_reports) {
    _spans[name] = seconds;
  }
}

void CrashReports::Transaction::Finish(bool isSuccess) {
  if (_reports) {
    // Traces share the folder and the limit of 20 files with error reports. Without a call to
    // Finish, nothing is saved.
    _reports->SaveReport(json::ToText(Trace{_name, isSuccess, _tags, _spans}, json::Plain));
    // Makes a second call to Finish, and later tags or spans, do nothing.
    _reports = nullptr;
  }
}

}  // namespace client
