#include "test_clock.h"

#include <fcntl.h>
#include <poll.h>
#include <pthread.h>
#include <sys/epoll.h>
#include <sys/eventfd.h>
#include <sys/stat.h>
#include <sys/syscall.h>
#include <sys/time.h>
#include <sys/timerfd.h>
#include <unistd.h>

#include <algorithm>
#include <array>
#include <atomic>
#include <cerrno>
#include <cstdint>
#include <ctime>
#include <filesystem>
#include <iterator>
#include <limits>
#include <map>
#include <mutex>
#include <optional>
#include <random>
#include <sstream>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace {

using Nanoseconds = std::int64_t;

constexpr Nanoseconds Second = 1'000'000'000;
constexpr Nanoseconds Millisecond = 1'000'000;

timespec ToTimespec(Nanoseconds time) { return {time / Second, time % Second}; }

// This file replaces clock_gettime() and poll(), so these functions call the system in other ways.

Nanoseconds RealTime(clockid_t clock) {
  timespec time{};
  syscall(SYS_clock_gettime, clock, &time);
  return time.tv_sec * Second + time.tv_nsec;
}

int RealPoll(pollfd* files, nfds_t count, int timeout) {
  timespec limit = ToTimespec(timeout * Millisecond);
  return ppoll(files, count, timeout < 0 ? nullptr : &limit, nullptr);
}

/// A thread that waits with a timeout.
struct Sleeper {
  Nanoseconds end;
  int wakeEvent = eventfd(0, EFD_CLOEXEC);

  explicit Sleeper(Nanoseconds end) : end(end) {}
  Sleeper(const Sleeper&) = delete;
  Sleeper& operator=(const Sleeper&) = delete;
  ~Sleeper() { close(wakeEvent); }
};

std::atomic<pid_t> owner = 0;                // thread whose sleep advances the time; 0 if real time is used
std::atomic<Nanoseconds> clockOffset = 0;    // added to the real time while there is no owner
std::atomic<Nanoseconds> frozenTime = 0;     // current time while there is an owner
std::atomic<Nanoseconds> suspendedTime = 0;  // total duration of simulated suspends
std::atomic<unsigned> wakeCount = 0;
std::atomic<unsigned> ownerSleepCount = 0;  // incremented before and after each sleep, so odd during a sleep
std::mutex mutex;
std::vector<Sleeper*> sleepers;

Nanoseconds Now() { return owner ? frozenTime.load() : RealTime(CLOCK_MONOTONIC) + clockOffset; }

/// A status file in /proc, kept open because it is read repeatedly.
class Status {
 public:
  explicit Status(const std::string& path) : _file(open(path.c_str(), O_RDONLY | O_CLOEXEC)) { Read(); }
  Status(Status&& other) noexcept : _file(std::exchange(other._file, -1)) {}
  Status& operator=(Status&&) = delete;
  ~Status() { close(_file); }

  std::string_view Read() {
    ssize_t size = pread(_file, _text.data(), _text.size(), 0);
    return {_text.data(), static_cast<std::size_t>(std::max<ssize_t>(size, 0))};  // empty if the thread has ended
  }

  /// True if the thread is waiting. Sound is played in real time, so its thread always counts as waiting.
  bool IsBlocked() {
    std::string_view text = Read();  // such as: 4711 (client) S
    std::size_t nameEnd = text.rfind(") ");
    if (nameEnd == std::string_view::npos) {
      return false;
    }
    constexpr std::string_view BlockedStates = "SZX";  // sleeping, or already ended
    bool isSoundThread = text.find("(SDLAudio") != std::string_view::npos;
    return isSoundThread || BlockedStates.find(text[nameEnd + 2]) != std::string_view::npos;
  }

 private:
  int _file;
  std::array<char, 256> _text{};
};

/// All other threads of this program, and the processes that the owner has started.
class OtherThreads {
 public:
  bool AreBlocked() {
    std::lock_guard lock(_mutex);
    unsigned before = wakeCount;
    // Check twice: a thread may have been woken by one that was checked after it.
    return AreAllBlocked() && AreAllBlocked() && wakeCount == before;
  }

 private:
  static constexpr const char* Threads = "/proc/self/task";

  bool AreAllBlocked() {
    struct stat folder{};
    stat(Threads, &folder);
    if (std::exchange(_links, folder.st_nlink) != folder.st_nlink) {
      FindThreads();
    }
    for (auto& [id, thread] : _threads) {
      if (id != gettid() && !thread.IsBlocked()) {
        bool hasEnded = thread.Read().empty();
        if (hasEnded) {
          _links = 0;  // look for threads again, because others may have started
        }
        return false;
      }
    }
    std::istringstream children{std::string(_children->Read())};
    return std::all_of(std::istream_iterator<std::string>(children), {},
                       [](const std::string& child) { return Status("/proc/" + child + "/stat").IsBlocked(); });
  }

  void FindThreads() {
    _threads.clear();
    for (const auto& thread : std::filesystem::directory_iterator(Threads)) {
      _threads.try_emplace(std::stoi(thread.path().filename()), thread.path() / "stat");
    }
    _children.emplace(Threads + ('/' + std::to_string(owner)) + "/children");
  }

  std::mutex _mutex;
  std::map<pid_t, Status> _threads;
  nlink_t _links = 0;  // link count of the folder, which changes with the number of threads
  std::optional<Status> _children;
} otherThreads;

/// Waits until all other threads are blocked. Checking costs more than waiting, so this checks less often the longer
/// they are busy.
void WaitForOtherThreads() {
  constexpr Nanoseconds MinWait = Millisecond / 20;
  Nanoseconds begin = RealTime(CLOCK_MONOTONIC);
  while (!otherThreads.AreBlocked()) {
    timespec delay = ToTimespec(std::max(MinWait, (RealTime(CLOCK_MONOTONIC) - begin) / 4));
    clock_nanosleep(CLOCK_MONOTONIC, 0, &delay, nullptr);
  }
}

/// Advances the time to the next timeout of a sleeper, but not beyond `end`. Returns true if a sleeper was woken.
bool AdvanceClock(Nanoseconds end) {
  std::lock_guard lock(mutex);
  Nanoseconds next = end;
  for (const Sleeper* sleeper : sleepers) {
    next = std::min(next, sleeper->end);
  }
  frozenTime = std::max(frozenTime.load(), next);
  return std::erase_if(sleepers, [](const Sleeper* sleeper) {
    bool isDue = sleeper->end <= frozenTime;
    if (isDue) {
      eventfd_write(sleeper->wakeEvent, 1);
    }
    return isDue;
  });
}

}  // namespace

TestClock::TestClock() {
  frozenTime = Now();
  owner = gettid();
}

void TestClock::SimulateSuspend(int seconds) { suspendedTime += seconds * Second; }

TestClock::~TestClock() {
  clockOffset = frozenTime - RealTime(CLOCK_MONOTONIC);
  owner = 0;
}

/// Returns the same numbers in each run. Each thread has its own generator, because the order in which they run varies.
std::random_device::result_type std::random_device::_M_getval() {
  static std::atomic<int> threads = 0;
  thread_local std::mt19937 generator = [] {
    const char* userSeed = getenv("CHANCE");
    std::string seed = std::to_string(threads++) + '/' + (userSeed ? userSeed : "");
    std::seed_seq seedSequence(seed.begin(), seed.end());
    return std::mt19937(seedSequence);
  }();
  return generator();
}

extern "C" {

int clock_gettime(clockid_t clock, timespec* time) noexcept {
  bool isRealtime = clock == CLOCK_REALTIME || clock == CLOCK_REALTIME_COARSE;
  if (!isRealtime && clock != CLOCK_MONOTONIC && clock != CLOCK_MONOTONIC_COARSE && clock != CLOCK_MONOTONIC_RAW &&
      clock != CLOCK_BOOTTIME) {
    return static_cast<int>(syscall(SYS_clock_gettime, clock, time));
  }
  static const Nanoseconds RealtimeOffset = RealTime(CLOCK_REALTIME) - RealTime(CLOCK_MONOTONIC);
  *time = ToTimespec(Now() + (isRealtime ? RealtimeOffset : 0) +
                     (isRealtime || clock == CLOCK_BOOTTIME ? suspendedTime.load() : 0));
  return 0;
}

time_t time(time_t* result) noexcept {
  timespec now{};
  clock_gettime(CLOCK_REALTIME, &now);
  if (result) {
    *result = now.tv_sec;
  }
  return now.tv_sec;
}

int gettimeofday(timeval* time, void*) noexcept {
  timespec now{};
  clock_gettime(CLOCK_REALTIME, &now);
  *time = {now.tv_sec, now.tv_nsec / 1000};
  return 0;
}

int nanosleep(const timespec* time, timespec* rest) {
  if (owner != gettid()) {
    errno = clock_nanosleep(CLOCK_MONOTONIC, 0, time, rest);
    return errno ? -1 : 0;
  }
  Nanoseconds end = frozenTime + time->tv_sec * Second + time->tv_nsec;
  ++ownerSleepCount;
  do {
    WaitForOtherThreads();
  } while (AdvanceClock(end) || frozenTime < end);
  ++ownerSleepCount;
  return 0;
}

int poll(pollfd* files, nfds_t count, int timeout) {
  if (!owner || timeout == 0) {
    return RealPoll(files, count, timeout);
  }
  Sleeper self(timeout < 0 ? std::numeric_limits<Nanoseconds>::max() : frozenTime + timeout * Millisecond);
  std::vector<pollfd> all(files, files + count);
  all.push_back({self.wakeEvent, POLLIN, 0});
  {
    std::lock_guard lock(mutex);
    sleepers.push_back(&self);
  }
  int ready = 0;
  while ((ready = RealPoll(all.data(), all.size(), timeout)) == 0) {
    // While the owner sleeps, only the owner advances the time, because this real timeout may end too early on a busy
    // machine. If the owner waits for something else, this thread advances the time.
    unsigned before = ownerSleepCount;
    if (before % 2 == 0 && otherThreads.AreBlocked() && ownerSleepCount == before) {
      AdvanceClock(self.end);
    }
  }
  ++wakeCount;
  {
    std::lock_guard lock(mutex);
    std::erase(sleepers, &self);
  }
  std::copy_n(all.begin(), count, files);
  return ready - (all.back().revents != 0);
}

int epoll_wait(int file, epoll_event* events, int count, int timeout) {
  pollfd pollEntry{file, POLLIN, 0};
  if (owner && timeout != 0) {
    poll(&pollEntry, 1, timeout);
    timeout = 0;
  }
  return epoll_pwait(file, events, count, timeout, nullptr);
}

/// `end` is in test time. If the real clock is past it, the caller would time out and retry forever without ever
/// blocking, and test time would never advance.
int pthread_cond_timedwait(pthread_cond_t* condition, pthread_mutex_t* mutex, const timespec* end) {
  timespec now{};
  clock_gettime(CLOCK_REALTIME, &now);
  Nanoseconds remaining = (end->tv_sec - now.tv_sec) * Second + end->tv_nsec - now.tv_nsec;
  timespec realEnd = ToTimespec(RealTime(CLOCK_MONOTONIC) + std::max(remaining, Millisecond));
  return pthread_cond_clockwait(condition, mutex, CLOCK_MONOTONIC, &realEnd);
}

/// Not supported, so that libraries use the functions above instead.
int timerfd_create(int, int) noexcept {
  errno = ENOSYS;
  return -1;
}
}
