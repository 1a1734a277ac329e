/*
 * Runs a saver against a deliberately slow disk and checks that the newest number is written last.
 * Set stores a number and schedules a save, PrepareSave packs the write into a closure, and
 * stepping the loop lets the saves proceed. The disk counts its writes and notices when two
 * overlap.
 */
#include <gtest/gtest.h>

#include <thread>

#include "engine/core/background_saver.h"
#include "engine/core/scope.h"

namespace core {

namespace {

struct SlowDisk {
  int content = 0;
  int writeCount = 0;
  std::atomic<bool> isBusy = false;

  void Write(int number) {
    // The exchange returns the previous state, so a write that starts during another one's sleep
    // fails the test.
    EXPECT_FALSE(isBusy.exchange(true));
    std::this_thread::sleep_for(std::chrono::milliseconds(3));
    content = number;
    ++writeCount;
    isBusy = false;
  }
};

class NumberSaver : public BackgroundSaver {
 public:
  explicit NumberSaver(SlowDisk* disk) : _disk(disk) {}

  void Set(int number) {
    _number = number;
    ScheduleSave();
  }

 private:
  std::function<void()> PrepareSave() const override {
    // The closure copies the number and the disk pointer, so a later Set or the end of the saver
    // cannot change a prepared save.
    return [disk = _disk, number = _number] { disk->Write(number); };
  }

  SlowDisk* _disk;
  int _number = 0;
};

TEST(BackgroundSaver, SavesTheNewestDataLast) {
  constexpr int ChangeCount = 50;
  constexpr int WorkerCount = 4;
  auto pause = [](int milliseconds) { std::this_thread::sleep_for(std::chrono::milliseconds(milliseconds)); };
  SlowDisk disk;
  Loop loop;
  auto scope = Scope::Create("test", [&](Scope& test) { test.Singleton<NumberSaver>(&disk); });
  auto& saver = scope->Get<NumberSaver>();
  for (int i = 0; i < ChangeCount || saver.HasUnsavedChanges(); ++i, loop.Step()) {
    if (i < ChangeCount) {
      saver.Set(i);
    }
    pause(1);
  }
  EXPECT_EQ(disk.content, ChangeCount - 1);
  EXPECT_LT(disk.writeCount, ChangeCount) << "changes that come faster than the disk must be saved together";

  for (int i = 0; i < WorkerCount; ++i) {  // delay the next save until the service has ended
    Start(RunOnWorker([pause] { pause(50); }));
  }
  saver.Set(100);
  loop.Step();
  saver.Set(101);
  scope.reset();
  EXPECT_EQ(disk.content, 101);
  loop.WaitForJobs();
  EXPECT_EQ(disk.content, 101) << "the older save has run last";
}

}  // namespace

}  // namespace core
