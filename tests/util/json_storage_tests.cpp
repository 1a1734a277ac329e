/*
 * Exercises a storage that keeps one value as JSON in a file: what it writes, how it reads old or
 * damaged text, and what is left after a failed save or a killed writer. The fixture gives each
 * test its own folder and counts logged errors. Opening the storage again replaces the whole
 * scope, so values that survive must have come from the file.
 */
#include <gtest/gtest.h>
#include <signal.h>
#include <sys/wait.h>
#include <unistd.h>

#include "engine/core/file.h"
#include "engine/core/random.h"
#include "temporary_folder.h"
#include "util/json_storage.h"

namespace client {

struct Settings {
  int Volume = 0;
  std::string Language = "en";

  JSON(Volume, Language)
};

class SaveStorage : public JsonStorageOf<Settings> {
 public:
  explicit SaveStorage(std::filesystem::path path) : _path(std::move(path)) {}

  std::filesystem::path FileName() const override { return _path; }
  // Differs from the member's initial value of 0, so the tests can tell a default value (70) from
  // a file that has no volume (0).
  Settings GetDefaultValue() const override { return {.Volume = 70}; }

 private:
  std::filesystem::path _path;
};

class JsonStorageTest : public testing::Test {
 protected:
  /// Creates the storage again, as if the client had restarted.
  SaveStorage& Open() {
    // Lets go of the old scope first, because the assignment alone would create the new one while
    // the old one still exists. References from earlier calls must not be used after this.
    scope.reset();
    scope = Scope::Create("test", [this](Scope& scope) { scope.Singleton<SaveStorage>(path); });
    return scope->Get<SaveStorage>();
  }

  TemporaryFolder folder;
  const std::filesystem::path path = folder / "saves/save.json";
  const std::filesystem::path broken = folder / "saves/save.json.broken";
  int errors = 0;
  LogListener log{[this](LogLevel level, std::string_view) { errors += level >= LogLevel::Error; }};
  Loop loop;
  // Declared last and so destroyed first, while the loop and the log listener still exist.
  Scope::Holder scope;
};

TEST_F(JsonStorageTest, WritesItsChanges) {
  SaveStorage& first = Open();
  // Saving works without a change too, and then writes the default value.
  first.Save();
  EXPECT_EQ(ReadFile(path), R"({"volume":70,"language":"en"})");
  EXPECT_FALSE(first.HasUnsavedChanges());

  int changeCount = 0;
  first.Changed.Add(&first, [&] { ++changeCount; });
  first.Set(&Settings::Volume, 5);
  first.Set(&Settings::Volume, 6);
  first.Set(&Settings::Volume, 6);
  // The second 6 changes nothing, so it isn't announced.
  EXPECT_EQ(changeCount, 2);
  EXPECT_TRUE(first.HasUnsavedChanges());
  first.Save();
  EXPECT_FALSE(first.HasUnsavedChanges());

  SaveStorage& second = Open();
  EXPECT_EQ(second.Value().Volume, 6);
  second.Clear();
  EXPECT_EQ(Open().Value().Volume, 70);
  EXPECT_EQ(errors, 0);
}

TEST_F(JsonStorageTest, ReadsOldAndBrokenFiles) {
  // A missing key keeps the member's initial value and an unknown key is ignored. The text null
  // counts as no value, which gives the default without an error. Text that can't be parsed gives
  // the default as well, but is logged and kept in the file for broken saves.
  const struct {
    std::string text;
    int volume;
    bool isBroken;
  } cases[] = {
      {R"({"language":"pt","unknown":1})", 0, false},
      {"null", 70, false},
      {"", 70, true},
      {R"({"volume":5,"langu)", 70, true},
      {R"({"volume":"loud"})", 70, true},
      {std::string(100, '\0'), 70, true},
  };
  for (const auto& [text, volume, isBroken] : cases) {
    scope.reset();
    WriteFile(path, text);
    errors = 0;
    EXPECT_EQ(Open().Value().Volume, volume) << text;
    // The second start must find the same volume without complaining again, since a broken file
    // may log exactly one error over both starts.
    EXPECT_EQ(Open().Value().Volume, volume) << text;
    EXPECT_EQ(errors, isBroken) << text;
    EXPECT_EQ(ReadFile(broken), isBroken ? std::optional(text) : std::nullopt);
    std::filesystem::remove(broken);
  }
}

TEST_F(JsonStorageTest, ChangesStayUnsavedWhileTheFileCannotBeWritten) {
  SaveStorage& storage = Open();
  // A plain file takes the name of the folder, so the save file can't be created inside it.
  WriteFile(path.parent_path(), "in the way");
  storage.Set(&Settings::Volume, 5);
  EXPECT_THROW(storage.Save(), std::filesystem::filesystem_error);
  EXPECT_TRUE(storage.HasUnsavedChanges());
  EXPECT_EQ(Open().Value().Volume, 70) << "The client must start even if it can't save anything.";
  EXPECT_GT(errors, 0);
}

/// Stores a large value that takes little time to create, so that most of the time goes into writing the file.
class CounterStorage : public JsonStorageOf<json::Raw> {
 public:
  explicit CounterStorage(std::filesystem::path path) : _path(std::move(path)) {}

  std::filesystem::path FileName() const override { return _path; }
  json::Raw GetDefaultValue() const override { return TextOf(0); }

  // The text looks like [12,"xxx"], so the number starts after the bracket and stoi stops at the
  // comma.
  int Count() const { return std::stoi(StorageValue.text.substr(1)); }
  // Builds the expected text from the count, so a shortened file or a mixture of two saves is
  // noticed.
  bool IsWhole() const { return StorageValue.text == TextOf(Count()).text; }

  /// Saves one count after the other, and writes each one to `outputFd` once it is saved.
  [[noreturn]] void CountForEver(int outputFd) {
    for (int count = Count() + 1;; ++count) {
      StorageValue = TextOf(count);
      OnChanged();
      Save();
      // Reported only after saving, so each number that reaches the parent must be in the file or
      // have been replaced by a later one.
      if (write(outputFd, &count, sizeof count) < 0) {
        // Leaves without the destructors and exit handlers that the child inherited from the test
        // process.
        _exit(1);
      }
    }
  }

 private:
  static json::Raw TextOf(int count) { return {"[" + std::to_string(count) + ",\"" + Ballast + "\"]"}; }

  inline static const std::string Ballast = std::string(300'000, 'x');

  std::filesystem::path _path;
};

TEST_F(JsonStorageTest, NothingSavedIsLostWhenItsWriterIsKilled) {
  scope = Scope::Create("test", [this](Scope& scope) { scope.Transient<CounterStorage>(path); });
  auto* storage = &scope->Get<CounterStorage>();
  Random random;
  for (int round = 0; round < 60; ++round) {
    int lastSaved = 0;
    int pipeFds[2];
    ASSERT_EQ(pipe(pipeFds), 0);
    pid_t writer = fork();
    ASSERT_GE(writer, 0);
    if (writer == 0) {
      storage->CountForEver(pipeFds[1]);
    }
    // The parent must close its copy of the writing end, or the loop that empties the pipe would
    // never see its end.
    close(pipeFds[1]);
    // Waits for the first saved count, so the writer is never killed before it has saved anything.
    ASSERT_GT(read(pipeFds[0], &lastSaved, sizeof lastSaved), 0);
    // Varies the moment of the kill by up to 5 ms, to hit different stages of a save.
    usleep(static_cast<useconds_t>(random.Integer(0, 5'000)));
    kill(writer, SIGKILL);
    waitpid(writer, nullptr, 0);
    // Empties the pipe, which leaves the last reported count in lastSaved.
    while (read(pipeFds[0], &lastSaved, sizeof lastSaved) > 0) {
    }
    close(pipeFds[0]);
    storage = &scope->Get<CounterStorage>();
    // The writer may die between saving and reporting: with 8 reported, the file may already
    // contain 9.
    EXPECT_TRUE(storage->Count() == lastSaved || storage->Count() == lastSaved + 1)
        << lastSaved << " was saved, but the storage contains " << storage->Count();
    EXPECT_TRUE(storage->IsWhole());
  }
  EXPECT_EQ(errors, 0);
}

}  // namespace client
