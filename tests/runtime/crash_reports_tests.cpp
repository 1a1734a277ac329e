/*
 * Tests how failures become report files and how repeated failed starts lead to safe mode.
 * CrashReports writes logged errors to a folder, CrashHandler leaves a report there when the
 * process dies, and CrashLoopDetector carries its count between instances through the path it is
 * given. Crashes happen in the child process of a gtest death test, so the parent learns about
 * them through the temporary folder, the exit code and stderr.
 */
#include <gtest/gtest.h>

#include <csignal>
#include <thread>

#include "engine/core/file.h"
#include "engine/json/json.h"
#include "runtime/crash_handler.h"
#include "runtime/crash_loop_detector.h"
#include "runtime/crash_reports.h"
#include "temporary_folder.h"

namespace client {

namespace {

TEST(CrashReports, ClassifyDevicesByPower) {
  EXPECT_EQ(GetDeviceTier(3999, 2, 4000), DeviceTier::Low);
  EXPECT_EQ(GetDeviceTier(3999, 4, 4000), DeviceTier::Mid);
  EXPECT_EQ(GetDeviceTier(6300, 8, 1999), DeviceTier::Mid);
  EXPECT_EQ(GetDeviceTier(6300, 8, 2000), DeviceTier::High);
}

TEST(CrashReports, StoreEachErrorOnceWithItsBreadcrumbs) {
  TemporaryFolder folder;
  CrashReports reports({.Environment = "Test", .MaxBreadcrumbs = 2, .SampleRate = 1.1f}, folder / "reports");
  reports.SetUser("100001");
  for (const char* step : {"one", "two", "three"}) {
    reports.AddBreadcrumb(step);
  }
  LogInfo("fine");
  for (int i = 0; i < 3; ++i) {
    LogError("broken");
  }
  LogError("LobbySocketService reconnect: Connection closed unexpectedly");
  // Four errors have been logged, but one file is expected: the repeats of "broken" are merged and
  // the reconnect message is not reported.
  ASSERT_EQ(reports.GetUnsentReports().size(), 1u);
  std::string report = *ReadFile(reports.GetUnsentReports()[0]);
  EXPECT_NE(report.find(R"("user":"100001")"), std::string::npos) << report;
  // With room for two breadcrumbs the oldest, "one", is dropped.
  EXPECT_NE(report.find(R"("message":"broken","breadcrumbs":["two","three"])"), std::string::npos) << report;
  for (int i = 0; i < 50; ++i) {
    LogError("error {0}", i);
  }
  // The fifty messages all differ, so this is a cap on the number of files, not the merging of
  // repeats.
  EXPECT_EQ(reports.GetUnsentReports().size(), 20u);
}

TEST(CrashHandler, ReportsSignalsAndUncaughtExceptions) {
  TemporaryFolder folder;
  auto crash = [&](const char* name, const std::function<void()>& end) {
    LogListener console(LogToConsole);
    CrashHandler::Install(folder / name);
    CrashReports reports({.Environment = "Test", .Release = "7"}, folder / name);
    reports.SetUser("100001");
    end();
  };
  // Opens the folder as the next start would. An empty string stands for no report, so the checks
  // fail instead of indexing an empty list.
  auto read = [&](const char* name) {
    CrashReports reports({}, folder / name);
    return reports.GetUnsentReports().empty() ? "" : ReadFile(reports.GetUnsentReports()[0]).value();
  };
  auto fail = [] { throw std::runtime_error("a \"fault\""); };
  // An exception that leaves a thread's function ends in std::terminate. Three threads get there
  // at nearly the same time, and the report must still be whole.
  auto failTogether = [&] { std::jthread threads[] = {std::jthread(fail), std::jthread(fail), std::jthread(fail)}; };
  EXPECT_DEATH(crash("signal", [] { raise(SIGSEGV); }), "");
  EXPECT_EXIT(crash("error", [&] { std::jthread{fail}; }), testing::ExitedWithCode(1),
              "The client has crashed: a \"fault\"");
  EXPECT_EXIT(crash("errors", failTogether), testing::ExitedWithCode(1), "The client has crashed: a \"fault\"");
  constexpr const char* Fault = R"("a \"fault\"")";
  for (const auto& [name, message] : {std::pair("signal", R"("SIGSEGV")"), {"error", Fault}, {"errors", Fault}}) {
    std::string report = read(name);
    EXPECT_TRUE(report.starts_with(R"({"environment":"Test","release":"7","user":"100001","timestamp":)")) << report;
    EXPECT_NE(report.find(std::string(R"("message":)") + message + R"(,"addresses":["runtime_tests+)"), report.npos)
        << report;
    EXPECT_TRUE(json::FromText<json::Raw>(report, json::Plain)) << report;
  }
}

TEST(CrashHandler, ManyErrorsBeforeACrashDoNotReplaceItsReport) {
  TemporaryFolder folder;
  auto crash = [&] {
    CrashHandler::Install(folder / "reports");
    CrashReports reports({.SampleRate = 1.1f}, folder / "reports");
    // Thirty different errors exceed the cap of 20 files, yet the crash must still get its report,
    // listed last.
    for (int i = 0; i < 30; ++i) {
      LogError("error {0}", i);
    }
    raise(SIGSEGV);
  };
  EXPECT_DEATH(crash(), "");
  CrashReports reports({}, folder / "reports");
  EXPECT_NE(ReadFile(reports.GetUnsentReports().back())->find("SIGSEGV"), std::string::npos);
}

TEST(CrashLoopDetector, TurnsOnSafeModeAtTheThirdStart) {
  TemporaryFolder folder;
  auto fail = [&] {
    CrashLoopDetector detector(folder / "starts");
    throw std::runtime_error("fault");
  };
  auto isSafeMode = [&] { return CrashLoopDetector(folder / "starts").IsSafeMode(); };  // this start ends normally
  // One failure followed by a normal end clears the count. The next two failures make the third
  // start safe, and its normal end clears the count again.
  EXPECT_ANY_THROW(fail());
  EXPECT_FALSE(isSafeMode());
  EXPECT_ANY_THROW(fail());
  EXPECT_ANY_THROW(fail());
  EXPECT_TRUE(isSafeMode());
  EXPECT_FALSE(isSafeMode());
}

}  // namespace

}  // namespace client
