#include "notifications.h"

#include <gio/gio.h>
#include <poll.h>
#include <sys/inotify.h>
#include <sys/timerfd.h>
#include <sys/wait.h>

#include <algorithm>
#include <chrono>
#include <cmath>

#include "engine/core/file.h"
#include "engine/core/log.h"
#include "engine/core/loop.h"
#include "engine/json/json.h"
#include "helper_process.h"
#include "session_bus.h"

namespace device {

namespace {

constexpr SessionBusService NotificationService{"org.freedesktop.Notifications", "/org/freedesktop/Notifications",
                                                "org.freedesktop.Notifications"};

/// Returns the Unix time, which also advances while the device is suspended.
std::int64_t Now() {
  return std::chrono::duration_cast<std::chrono::seconds>(std::chrono::system_clock::now().time_since_epoch()).count();
}

/// Starts a process that shows the reminders in `file`. It daemonizes itself immediately, so waitpid does not block for
/// long.
void StartReminderProcess(const std::string& file) {
  if (pid_t process = StartProgram("./reminder", file); process > 0) {
    waitpid(process, nullptr, 0);
  } else {
    core::LogWarning("Can't start ./reminder, so no reminders will be shown");
  }
}

void ShowNotification(const std::string& title, const std::string& text) {
  constexpr unsigned ReplacedId = 0;  // none
  constexpr const char* Icon = "";
  constexpr void* Actions = nullptr;
  constexpr void* Hints = nullptr;
  constexpr int DefaultTimeout = -1;
  const char* game = std::getenv("SDL_VIDEO_X11_WMCLASS");  // inherited from the client, whose window has this name
  // Desktops interpret markup in the text, but not in the title.
  std::unique_ptr<char, void (*)(void*)> escapedText(g_markup_escape_text(text.c_str(), -1), g_free);
  CallSessionBus(NotificationService, "Notify",
                 g_variant_new("(susssasa{sv}i)", game ? game : "", ReplacedId, Icon, title.c_str(), escapedText.get(),
                               Actions, Hints, DefaultTimeout));
}

/// Waits until `time`, in seconds since 1970. Returns false if the watched file is deleted before that.
bool WaitUntil(std::int64_t time, int timerFd, int fileWatchFd) {
  itimerspec alarm{.it_interval = {}, .it_value = {.tv_sec = time, .tv_nsec = 0}};
  timerfd_settime(timerFd, TFD_TIMER_ABSTIME, &alarm, nullptr);
  pollfd events[] = {{timerFd, POLLIN, 0}, {fileWatchFd, POLLIN, 0}};
  poll(events, std::size(events), -1);
  bool isFileDeleted = events[1].revents != 0;
  return !isFileDeleted;
}

}  // namespace

core::Task<bool> Notifications::AreAllowed() const {
  return core::RunOnWorker([] { return CallSessionBus(NotificationService, "GetServerInformation", nullptr); });
}

void Notifications::Schedule(int id, const std::string& title, const std::string& text, double delaySeconds) {
  _reminders[id] = {Now() + std::llround(delaySeconds), title, text};
  ScheduleSave();
}

void Notifications::Cancel(int id) {
  if (_reminders.erase(id) > 0) {
    ScheduleSave();
  }
}

void Notifications::CancelAll() {
  _reminders.clear();
  ScheduleSave();
}

std::function<void()> Notifications::PrepareSave() const {
  std::vector<Reminder> reminders;
  auto isDueLater = [now = Now()](const Reminder& reminder) { return reminder.Time >= now; };
  std::ranges::copy_if(_reminders | std::views::values, std::back_inserter(reminders), isDueLater);
  std::ranges::sort(reminders, {}, &Reminder::Time);
  return [file = _file, reminders] {
    std::filesystem::remove(file);  // also ends the reminder process, which watches the file
    if (!reminders.empty()) {
      core::WriteFile(file, json::ToText(reminders, json::Plain));
      StartReminderProcess(file);
    }
  };
}

void Notifications::ShowReminders(const std::filesystem::path& file) {
  constexpr std::int64_t MaxDelaySeconds = 60;
  int fileWatchFd = inotify_init1(IN_CLOEXEC);
  int timerFd = timerfd_create(CLOCK_REALTIME, TFD_CLOEXEC);
  if (inotify_add_watch(fileWatchFd, file.c_str(), IN_DELETE_SELF) < 0) {  // the file has already been deleted
    return;
  }
  auto reminders = json::FromText<std::vector<Reminder>>(core::ReadFile(file).value_or("[]"), json::Plain);
  for (const Reminder& reminder : *reminders) {
    if (!WaitUntil(reminder.Time, timerFd, fileWatchFd)) {
      return;
    }
    bool isOutdated = Now() - reminder.Time > MaxDelaySeconds;  // because the device was suspended
    if (!isOutdated) {
      ShowNotification(reminder.Title, reminder.Text);
    }
  }
}

}  // namespace device
