#pragma once

#include <deque>
#include <filesystem>
#include <map>
#include <mutex>

#include "client.h"
#include "engine/core/log.h"
#include "engine/core/random.h"

namespace client {

/// How much a device can spare for reports.
enum class DeviceTier { Low = 0, Mid = 1, High = 2 };

DeviceTier GetDeviceTier(int memoryMegabytes, int processors, int graphicsMegabytes);

/// On what reports are made.
struct ReportingDevice {
  int MemoryMegabytes = 0;
  int Processors = 0;
  std::string Graphics;
  int GraphicsMegabytes = 0;

  DeviceTier Tier() const { return GetDeviceTier(MemoryMegabytes, Processors, GraphicsMegabytes); }
};

struct CrashReportOptions {
  std::string Environment;
  std::string Release;
  bool IsEnabled = true;
  std::size_t MaxBreadcrumbs = 0;
  float SampleRate = 0;  // of the errors that are reported
  float TracesSampleRate = 0;
  std::string Summary = "Sentry not yet configured";

  static CrashReportOptions For(DeviceTier tier);

  /// All this for a reader, one fact a line. `url` is where reports go.
  std::string ToSummary(const ReportingDevice& device, const std::string& url) const;
};

/// Keeps a report of some of the errors on the device, each with what has happened before it, beside those that
/// CrashHandler leaves. It outlives a reset, and may be used on any thread.
class CrashReports {
 public:
  CrashReports(CrashReportOptions options, std::filesystem::path folder);

  /// How reports are made on this device.
  const std::string& RuntimeConfigSummary() const { return _options.Summary; }

  /// Whose errors these are from now on.
  void SetUser(std::string playerId);

  /// Something that may explain the next error.
  void AddBreadcrumb(std::string_view text);

  /// How long something has taken. One that is not sampled does nothing.
  class Transaction {
   public:
    Transaction(CrashReports* reports, std::string name) : _reports(reports), _name(std::move(name)) {}

    void SetTag(const std::string& key, const std::string& value);
    void AddSpan(const std::string& name, double seconds);
    void Finish(bool isGood);

   private:
    CrashReports* _reports;
    std::string _name;
    std::map<std::string, std::string> _tags;
    std::map<std::string, double> _spans;
  };
  Transaction StartTransaction(std::string name);

  /// Whether a line is no repetition and no known noise.
  bool IsWorthTelling(const std::string& line);

  /// The reports that wait to be sent, the oldest first.
  std::vector<std::filesystem::path> Waiting() const;

 private:
  void Hear(LogLevel level, std::string_view line);
  void Keep(const std::string& report);
  void DropOldest() const;
  void DescribeCrashes() const;

  const CrashReportOptions _options;
  const std::filesystem::path _folder;
  std::mutex _mutex;
  Random _random;
  std::int64_t _lastName = 0;  // of a report, in milliseconds since 1970
  std::string _user;
  std::deque<std::string> _breadcrumbs;
  std::map<std::string, double, std::less<>> _told;  // when a line was last let through
  LogListener _log;
};

}  // namespace client
