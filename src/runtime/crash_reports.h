#pragma once

#include <deque>
#include <filesystem>
#include <map>
#include <mutex>

#include "client.h"
#include "engine/core/log.h"
#include "engine/core/random.h"

namespace client {

/// The performance class of a device. It determines how many errors the device reports.
enum class DeviceTier { Low = 0, Mid = 1, High = 2 };

DeviceTier GetDeviceTier(int memoryMegabytes, int processorCount, int graphicsMegabytes);

/// The hardware details for the device tier and for CrashReportOptions::ToSummary.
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
  float SampleRate = 0;  // fraction of errors to report
  float TracesSampleRate = 0;
  std::string Summary = "Sentry not yet configured";

  static CrashReportOptions For(DeviceTier tier);

  /// Returns a human-readable summary, one setting per line. `url` is where reports are sent.
  std::string ToSummary(const ReportingDevice& device, const std::string& url) const;
};

/// Stores error reports on the device until they are sent. Only reports a random sample of errors, and adds the latest
/// breadcrumbs to each. Does not handle crashes: see CrashHandler. Keeps its state when the client is reset, and can be
/// used from any thread.
class CrashReports {
 public:
  CrashReports(CrashReportOptions options, std::filesystem::path folder);

  /// Returns a human-readable summary of this device's report options.
  const std::string& RuntimeConfigSummary() const { return _options.Summary; }

  void SetUser(std::string playerId);

  /// Adds a line to the log excerpt ("breadcrumbs") that later error reports contain.
  void AddBreadcrumb(std::string_view text);

  /// Measures an operation and reports how long each of its steps took. Only a random sample of operations is reported.
  class Transaction {
   public:
    Transaction(CrashReports* reports, std::string name) : _reports(reports), _name(std::move(name)) {}

    void SetTag(const std::string& key, const std::string& value);
    void AddSpan(const std::string& name, double seconds);
    void Finish(bool isSuccess);

   private:
    CrashReports* _reports;
    std::string _name;
    std::map<std::string, std::string> _tags;
    std::map<std::string, double> _spans;
  };
  Transaction StartTransaction(std::string name);

  /// Returns the unsent reports: first errors, then crashes, each sorted by time.
  std::vector<std::filesystem::path> GetUnsentReports() const;

 private:
  void OnLog(LogLevel level, std::string_view line);
  bool TryStartCooldown(const std::string& line);
  bool IsSampled(float rate);
  std::string MakeReport(const std::string& message);
  void SaveReport(const std::string& report);
  void DeleteOldestReports() const;
  void UpdateCrashContext() const;

  const CrashReportOptions _options;
  const std::filesystem::path _folder;
  std::mutex _mutex;
  Random _random;
  std::int64_t _lastReportId = 0;  // Unix time in milliseconds, unique for each report
  std::string _user;
  std::deque<std::string> _breadcrumbs;
  std::map<std::string, double, std::less<>> _lastReportTimes;  // by log line
  LogListener _log;
};

}  // namespace client
