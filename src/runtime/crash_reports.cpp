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

constexpr double RepetitionSeconds = 60;
constexpr std::size_t MostTold = 200;
constexpr std::size_t MostReports = 20;

/// What all reports tell.
struct Circumstances {
  std::string Environment;
  std::string Release;
  std::string User;

  JSON(Environment, Release, User)
};

struct Report : Circumstances {
  std::int64_t Timestamp = 0;  // in milliseconds
  std::string Message;
  std::vector<std::string> Breadcrumbs;

  JSON(Base<Circumstances>(this), Timestamp, Message, Breadcrumbs)
};

struct Trace {
  std::string Name;
  bool IsGood = false;
  std::map<std::string, std::string> Tags;
  std::map<std::string, double> Spans;  // in seconds

  JSON(Name, IsGood, Tags, Spans)
};

double SecondsSinceStart() {
  static const auto Start = std::chrono::steady_clock::now();
  return std::chrono::duration<double>(std::chrono::steady_clock::now() - Start).count();
}

std::int64_t Milliseconds() {
  using namespace std::chrono;
  return duration_cast<milliseconds>(system_clock::now().time_since_epoch()).count();
}

}  // namespace

DeviceTier GetDeviceTier(int memoryMegabytes, int processors, int graphicsMegabytes) {
  if (memoryMegabytes < 4000) {
    return processors >= 4 ? DeviceTier::Mid : DeviceTier::Low;
  }
  return memoryMegabytes >= 6300 && graphicsMegabytes >= 2000 ? DeviceTier::High : DeviceTier::Mid;
}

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

std::string CrashReportOptions::ToSummary(const ReportingDevice& device, const std::string& url) const {
  auto yesOrNo = [](bool is) { return is ? "True" : "False"; };
  return fmt::format(
      "=== Sentry Runtime Configuration ===\nEnabled: {}\nDSN: {}\nEnvironment: {}\nRelease: {}\n"
      "--- Device ---\nTier: {}\nRAM: {} MB\nCPU Cores: {}\nGPU: {} ({} MB)\n"
      "--- Sampling ---\nSampleRate: {}\nTracesSampleRate: {}\n"
      "--- Attachments ---\nAttachScreenshot: False\nAttachViewHierarchy: False\nAttachStacktrace: False\n"
      "--- Breadcrumbs ---\nMaxBreadcrumbs: {}\n"
      "BreadcrumbsForLog: False\nBreadcrumbsForWarning: False\nBreadcrumbsForError: {}\n"
      "--- Structured Logs ---\n"
      "StructuredLogWarning: False\nStructuredLogError: {}\nStructuredLogException: {}\n"
      "--- Traces ---\nAutoStartupTraces: False\nAutoSceneLoadTraces: False\n"
      "--- Other ---\nSendDefaultPii: False\nIsEditor: False",
      yesOrNo(IsEnabled), url, Environment, Release, json::NameOf(device.Tier()), device.MemoryMegabytes,
      device.Processors, device.Graphics, device.GraphicsMegabytes, SampleRate, TracesSampleRate, MaxBreadcrumbs,
      yesOrNo(IsEnabled), yesOrNo(IsEnabled), yesOrNo(IsEnabled));
}

CrashReports::CrashReports(CrashReportOptions options, std::filesystem::path folder)
    : _options(std::move(options)),
      _folder(std::move(folder)),
      _log([this](LogLevel level, std::string_view line) { Hear(level, line); }) {
  DropOldest();
  DescribeCrashes();
}

/// A device that is too weak for reports leaves none of its crashes either.
void CrashReports::DescribeCrashes() const {
  std::string circumstances = json::ToText(Circumstances{_options.Environment, _options.Release, _user}, json::Plain);
  CrashHandler::Describe(_options.IsEnabled ? circumstances.substr(1, circumstances.size() - 2) : "");
}

void CrashReports::SetUser(std::string playerId) {
  std::lock_guard lock(_mutex);
  _user = std::move(playerId);
  DescribeCrashes();
}

void CrashReports::AddBreadcrumb(std::string_view text) {
  std::lock_guard lock(_mutex);
  _breadcrumbs.emplace_back(text);
  if (_breadcrumbs.size() > _options.MaxBreadcrumbs) {
    _breadcrumbs.pop_front();
  }
}

bool CrashReports::IsWorthTelling(const std::string& line) {
  auto has = [&](std::string_view part) { return line.find(part) != std::string::npos; };
  if (has("LobbySocketService reconnect") && has("Connection closed unexpectedly")) {
    return false;
  }
  double now = SecondsSinceStart();
  std::lock_guard lock(_mutex);
  auto [last, isNew] = _told.try_emplace(line, now);
  if (!isNew && now - last->second < RepetitionSeconds) {
    return false;
  }
  last->second = now;
  if (_told.size() > MostTold) {
    std::erase_if(_told, [now](const auto& told) { return now - told.second > 2 * RepetitionSeconds; });
  }
  return true;
}

void CrashReports::Hear(LogLevel level, std::string_view line) {
  if (!_options.IsEnabled || level < LogLevel::Error) {
    return;
  }
  std::string message(line);
  if (IsWorthTelling(message)) {
    std::unique_lock lock(_mutex);
    bool isSampled = _random.Number(0, 1) < _options.SampleRate;
    Report report{{_options.Environment, _options.Release, _user},
                  Milliseconds(),
                  message,
                  {_breadcrumbs.begin(), _breadcrumbs.end()}};
    lock.unlock();
    if (isSampled) {
      Keep(json::ToText(report, json::Plain));
    }
  }
  AddBreadcrumb(line);
}

/// A disk that takes nothing more costs only the report. The names keep the order, also within a millisecond and when
/// somebody sets the clock back.
void CrashReports::Keep(const std::string& report) {
  std::unique_lock lock(_mutex);
  _lastName = std::max(_lastName + 1, Milliseconds());
  std::string name = std::to_string(_lastName) + "-" + NewId() + ".json";
  lock.unlock();
  try {
    WriteFile(_folder / name, report);
    DropOldest();
  } catch (const std::exception&) {
  }
}

void CrashReports::DropOldest() const {
  std::vector<std::filesystem::path> reports = Waiting();
  for (std::size_t i = 0; i + MostReports < reports.size(); ++i) {
    std::error_code ignored;
    std::filesystem::remove(reports[i], ignored);
  }
}

std::vector<std::filesystem::path> CrashReports::Waiting() const {
  std::vector<std::filesystem::path> reports;
  std::error_code isMissing;
  for (const auto& file : std::filesystem::directory_iterator(_folder, isMissing)) {
    reports.push_back(file.path());
  }
  std::ranges::sort(reports);
  return reports;
}

CrashReports::Transaction CrashReports::StartTransaction(std::string name) {
  std::lock_guard lock(_mutex);
  bool isSampled = _options.IsEnabled && _random.Number(0, 1) < _options.TracesSampleRate;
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

void CrashReports::Transaction::Finish(bool isGood) {
  if (_reports) {
    std::exchange(_reports, nullptr)->Keep(json::ToText(Trace{_name, isGood, _tags, _spans}, json::Plain));
  }
}

}  // namespace client
