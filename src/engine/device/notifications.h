#pragma once

#include <filesystem>
#include <map>

#include "engine/core/background_saver.h"
#include "engine/json/record.h"

namespace device {

/// Schedules reminders, which the desktop shows as notifications. Does nothing if the desktop does not support them.
///
/// The reminders are stored in a file, and a separate process shows them when they are due. They therefore appear even
/// if the client is no longer running, and can still be cancelled after the next launch.
class Notifications : public core::BackgroundSaver {
 public:
  explicit Notifications(const std::filesystem::path& folder = {}) : _file(folder / "reminders.json") {}

  virtual core::Task<bool> AreAllowed() const;

  /// Schedules a reminder. If there already is one with this id, replaces it.
  virtual void Schedule(int id, const std::string& title, const std::string& text, double delaySeconds);
  virtual void Cancel(int id);

  /// Also cancels reminders from previous runs of the client.
  virtual void CancelAll();

  /// Runs in the reminder process: shows the reminders in the file when they are due, until the file is deleted.
  static void ShowReminders(const std::filesystem::path& file);

 private:
  struct Reminder {
    std::int64_t Time = 0;  // in seconds since 1970
    std::string Title;
    std::string Text;

    JSON(Time, Title, Text)
  };

  std::function<void()> PrepareSave() const override;

  std::filesystem::path _file;
  std::map<int, Reminder> _reminders;
};

}  // namespace device
