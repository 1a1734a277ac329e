/*
 * Checks that log lines reach every listener from several threads, and that a log file rotates and
 * survives a full disk. The first test collects lines in a string, the others read the written
 * files back.
 */
#include <gtest/gtest.h>
#include <sys/resource.h>

#include <csignal>
#include <fstream>
#include <thread>

#include "engine/core/file.h"
#include "engine/core/log_file.h"
#include "temporary_folder.h"

namespace core {

TEST(Log, ReachesAllListenersFromAllThreads) {
  std::string loggedText;
  LogListener first([&](LogLevel level, std::string_view line) {
    loggedText += std::string(NameOf(level)) + ' ' + std::string(line) + '\n';
    LogError("A listener that logs something itself is not called for it.");
  });
  {
    // A listener that throws must not keep the line from the third, and its own error is not
    // reported to the first.
    LogListener second([&](LogLevel, std::string_view) -> void { throw std::runtime_error("can't listen"); });
    LogListener third([&](LogLevel, std::string_view) { loggedText += "third\n"; });
    LogWarning("{0} chips are left", 5);
  }
  LogException(std::make_exception_ptr(std::runtime_error("no bet")));
  EXPECT_EQ(loggedText, "warning 5 chips are left\nthird\nexception no bet\n");

  loggedText.clear();
  {
    std::vector<std::jthread> threads;
    for (int i = 0; i < 4; ++i) {
      threads.emplace_back([] {
        for (int i = 0; i < 100; ++i) {
          LogInfo("line");
        }
      });
    }
  }
  // The first listener appends without a lock, so 400 complete lines show that its calls do not
  // overlap. The threads are joined at the end of the block above.
  EXPECT_EQ(loggedText.size(), 400 * std::string("info line\n").size());
}

TEST(Log, RotatesALongFile) {
  TemporaryFolder folder;
  const std::filesystem::path path = folder / "log.txt";
  std::ofstream(path) << "of the last run\n";
  LogFile file(path, 100);
  for (int i = 0; i < 3; ++i) {
    LogInfo("A line of {0} characters or {1}", 40, i);
  }
  EXPECT_TRUE(ReadFile(path.string() + ".old")->starts_with("of the last run\n"));
  EXPECT_TRUE(ReadFile(path)->ends_with(" info A line of 40 characters or 2\n")) << *ReadFile(path);
  EXPECT_LT(ReadFile(path)->size(), 200u);
  using enum std::filesystem::perms;
  EXPECT_EQ(std::filesystem::status(path).permissions() & (group_all | others_all), none);  // it contains personal data
}

TEST(Log, ContinuesAfterAFullDisk) {
  TemporaryFolder folder;
  LogFile file(folder / "log.txt");
  // By default this signal ends the process when a write exceeds the size limit. Ignored, the
  // write merely fails.
  std::signal(SIGXFSZ, SIG_IGN);
  rlimit before{};
  getrlimit(RLIMIT_FSIZE, &before);
  // Only the soft limit drops to zero, so the process may raise it again afterwards.
  rlimit full{.rlim_cur = 0, .rlim_max = before.rlim_max};
  setrlimit(RLIMIT_FSIZE, &full);
  LogInfo("The disk is full");
  setrlimit(RLIMIT_FSIZE, &before);
  LogInfo("There is space again");
  EXPECT_TRUE(ReadFile(folder / "log.txt")->ends_with("There is space again\n"));
}

}  // namespace core
