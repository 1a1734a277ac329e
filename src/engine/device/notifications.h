#pragma once

#include <filesystem>
#include <map>

#include "engine/core/object.h"
#include "engine/core/task.h"
#include "engine/json/record.h"

namespace device {

/// Reminds the user of the application, through the desktop. Where that has no service for it, nothing is shown.
///
/// What waits for its time is in a file, and a program beside the client waits with it. So it comes when the client has
/// long ended, and the next start can still take it back.
class Notifications : public core::Service {
 public:
  explicit Notifications(const std::filesystem::path& folder = {}) : _file(folder / "reminders.json") {}

  virtual core::Task<bool> AreAllowed() const;

  /// Takes the place of the one with the same id.
  virtual void Schedule(int id, const std::string& title, const std::string& text, double delaySeconds);
  virtual void Cancel(int id);

  /// Also those that are left from an earlier start.
  virtual void CancelAll();

  void OnPostTick() override { HandOver(); }
  void OnDispose() override { HandOver(); }

  /// For the program that waits: shows what is in the file when its time has come, as long as the file is there.
  static void Show(const std::filesystem::path& file);

 private:
  struct Reminder {
    std::int64_t Time = 0;  // in seconds since 1970
    std::string Title;
    std::string Text;

    JSON(Time, Title, Text)
  };

  void HandOver();

  std::filesystem::path _file;
  std::map<int, Reminder> _waiting;
  bool _hasChanged = false;
};

}  // namespace device
