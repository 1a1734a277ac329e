#include <gtest/gtest.h>

#include "engine/core/file.h"
#include "runtime/crash_reports.h"
#include "temporary_folder.h"

namespace client {

namespace {

TEST(CrashReports, AskLessOfWeakDevices) {
  EXPECT_EQ(GetDeviceTier(3999, 2, 4000), DeviceTier::Low);
  EXPECT_EQ(GetDeviceTier(3999, 4, 4000), DeviceTier::Mid);
  EXPECT_EQ(GetDeviceTier(6300, 8, 1999), DeviceTier::Mid);
  EXPECT_EQ(GetDeviceTier(6300, 8, 2000), DeviceTier::High);
}

TEST(CrashReports, KeepEachErrorOnceWithWhatWasBefore) {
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
  ASSERT_EQ(reports.Waiting().size(), 1u);
  std::string report = *ReadFile(reports.Waiting()[0]);
  EXPECT_NE(report.find(R"("user":"100001")"), std::string::npos) << report;
  EXPECT_NE(report.find(R"("message":"broken","breadcrumbs":["two","three"])"), std::string::npos) << report;
  for (int i = 0; i < 50; ++i) {
    LogError("error {0}", i);
  }
  EXPECT_EQ(reports.Waiting().size(), 20u);
}

}  // namespace

}  // namespace client
