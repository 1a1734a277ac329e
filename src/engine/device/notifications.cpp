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

constexpr SessionService Desktop{"org.freedesktop.Notifications", "/org/freedesktop/Notifications",
                                 "org.freedesktop.Notifications"};

/// By the clock of the wall, as the device may sleep meanwhile.
std::int64_t Now() {
  return std::chrono::duration_cast<std::chrono::seconds>(std::chrono::system_clock::now().time_since_epoch()).count();
}

/// It goes on by itself at once, so that this takes no longer than a start.
void StartWaiting(const std::string& file) {
  if (pid_t process = StartProgram("./reminder", file); process > 0) {
    waitpid(process, nullptr, 0);
  } else {
    core::LogWarning("Nobody waits for the reminders: there is no program for that");
  }
}

}  // namespace

core::Task<bool> Notifications::AreAllowed() const {
  return core::OnWorker([] { return CallSession(Desktop, "GetServerInformation", nullptr); });
}

void Notifications::Schedule(int id, const std::string& title, const std::string& text, double delaySeconds) {
  _waiting[id] = {Now() + std::llround(delaySeconds), title, text};
  _hasChanged = true;
}

void Notifications::Cancel(int id) { _hasChanged |= _waiting.erase(id) > 0; }

void Notifications::CancelAll() {
  _waiting.clear();
  _hasChanged = true;
}

void Notifications::HandOver() {
  if (!std::exchange(_hasChanged, false)) {
    return;
  }
  try {
    std::filesystem::remove(_file);  // which ends the program that waits with it
    std::erase_if(_waiting, [now = Now()](const auto& entry) { return entry.second.Time < now; });
    if (!_waiting.empty()) {
      std::vector<Reminder> reminders;
      std::ranges::copy(_waiting | std::views::values, std::back_inserter(reminders));
      std::ranges::sort(reminders, {}, &Reminder::Time);
      core::WriteFile(_file, json::ToText(reminders, json::Plain));
      StartWaiting(_file);
    }
  } catch (const std::exception&) {
    core::LogFailure(std::current_exception());
  }
}

void Notifications::Show(const std::filesystem::path& file) {
  constexpr std::int64_t MostSecondsLate = 60;
  int watch = inotify_init1(IN_CLOEXEC);
  int clock = timerfd_create(CLOCK_REALTIME, TFD_CLOEXEC);
  if (inotify_add_watch(watch, file.c_str(), IN_DELETE_SELF) < 0) {
    return;
  }
  auto reminders = json::FromText<std::vector<Reminder>>(core::ReadFile(file).value_or("[]"), json::Plain);
  for (const Reminder& reminder : *reminders) {
    itimerspec time{.it_interval = {}, .it_value = {.tv_sec = reminder.Time, .tv_nsec = 0}};
    timerfd_settime(clock, TFD_TIMER_ABSTIME, &time, nullptr);
    pollfd events[] = {{watch, POLLIN, 0}, {clock, POLLIN, 0}};
    poll(events, std::size(events), -1);
    if (events[0].revents) {
      return;
    }
    if (Now() - reminder.Time > MostSecondsLate) {
      continue;  // as the device has slept
    }
    const char* none = "";
    const char* game = std::getenv("SDL_VIDEO_X11_WMCLASS");  // as the client's window is named
    std::unique_ptr<char, void (*)(void*)> text(g_markup_escape_text(reminder.Text.c_str(), -1), g_free);
    CallSession(Desktop, "Notify",
                g_variant_new("(susssasa{sv}i)", game ? game : none, 0u, none, reminder.Title.c_str(), text.get(),
                              nullptr, nullptr, -1));
  }
}

}  // namespace device
