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

// The functions at the end of this file take the place of the system's, so these go other ways.

Nanoseconds RealTime(clockid_t clock) {
  timespec time{};
  syscall(SYS_clock_gettime, clock, &time);
  return time.tv_sec * Second + time.tv_nsec;
}

int PollReally(pollfd* files, nfds_t count, int timeout) {
  timespec limit = ToTimespec(timeout * Millisecond);
  return ppoll(files, count, timeout < 0 ? nullptr : &limit, nullptr);
}

/// Somebody who waits until a time, unless something else happens first.
struct Sleeper {
  Nanoseconds end;
  int bell = eventfd(0, EFD_CLOEXEC);

  explicit Sleeper(Nanoseconds end) : end(end) {}
  Sleeper(const Sleeper&) = delete;
  Sleeper& operator=(const Sleeper&) = delete;
  ~Sleeper() { close(bell); }
};

std::atomic<pid_t> owner = 0;           // the thread whose sleep lets time pass; without one it is that of the machine
std::atomic<Nanoseconds> ahead = 0;     // of the machine
std::atomic<Nanoseconds> standing = 0;  // the time, while there is an owner
std::atomic<Nanoseconds> asleep = 0;    // the device, in all
std::atomic<unsigned> wakings = 0;
std::atomic<unsigned> naps = 0;  // of the owner, counted at their begin and end, so it is odd while he sleeps
std::mutex mutex;
std::vector<Sleeper*> sleepers;

Nanoseconds Now() { return owner ? standing.load() : RealTime(CLOCK_MONOTONIC) + ahead; }

/// What the system tells of a thread or a process, in a file that is read again and again.
class Status {
 public:
  explicit Status(const std::string& path) : _file(open(path.c_str(), O_RDONLY | O_CLOEXEC)) { Read(); }
  Status(Status&& other) noexcept : _file(std::exchange(other._file, -1)) {}
  Status& operator=(Status&&) = delete;
  ~Status() { close(_file); }

  std::string_view Read() {
    ssize_t size = pread(_file, _text.data(), _text.size(), 0);
    return {_text.data(), static_cast<std::size_t>(std::max<ssize_t>(size, 0))};  // empty once it has ended
  }

  /// Whether it waits for something. Sound is played in the time of the machine, so nobody waits for that.
  bool Rests() {
    std::string_view text = Read();
    std::size_t name = text.rfind(") ");
    return name != std::string_view::npos && (std::string_view("SZX").find(text[name + 2]) != std::string_view::npos ||
                                              text.find("(SDLAudio") != std::string_view::npos);
  }

 private:
  int _file;
  std::array<char, 256> _text{};
};

/// The threads of this program, and the programs that the owner of the time has started.
class Others {
 public:
  /// Whether all of them wait for something.
  bool Rest() {
    std::lock_guard lock(_mutex);
    unsigned before = wakings;
    // Twice, as somebody may have been woken by one who has been looked at later.
    return DoAllRest() && DoAllRest() && wakings == before;
  }

 private:
  static constexpr const char* Threads = "/proc/self/task";

  bool DoAllRest() {
    struct stat folder{};
    stat(Threads, &folder);
    if (std::exchange(_links, folder.st_nlink) != folder.st_nlink) {
      Find();
    }
    for (auto& [id, thread] : _threads) {
      if (id != gettid() && !thread.Rests()) {
        _links = thread.Read().empty() ? 0 : _links;  // where one has ended, another may have begun
        return false;
      }
    }
    std::istringstream children{std::string(_children->Read())};
    return std::all_of(std::istream_iterator<std::string>(children), {},
                       [](const std::string& child) { return Status("/proc/" + child + "/stat").Rests(); });
  }

  void Find() {
    _threads.clear();
    for (const auto& thread : std::filesystem::directory_iterator(Threads)) {
      _threads.try_emplace(std::stoi(thread.path().filename()), thread.path() / "stat");
    }
    _children.emplace(Threads + ('/' + std::to_string(owner)) + "/children");
  }

  std::mutex _mutex;
  std::map<pid_t, Status> _threads;
  nlink_t _links = 0;  // of their folder, one for each
  std::optional<Status> _children;
} others;

/// To look costs more than to wait, so the longer they have been busy, the later it looks again.
void WaitForOthers() {
  constexpr Nanoseconds Shortest = Millisecond / 20;
  Nanoseconds begin = RealTime(CLOCK_MONOTONIC);
  while (!others.Rest()) {
    timespec moment = ToTimespec(std::max(Shortest, (RealTime(CLOCK_MONOTONIC) - begin) / 4));
    clock_nanosleep(CLOCK_MONOTONIC, 0, &moment, nullptr);
  }
}

/// Goes on to the next time for which somebody waits, but not beyond the end. Tells whether anybody has been woken.
bool GoOn(Nanoseconds end) {
  std::lock_guard lock(mutex);
  Nanoseconds next = end;
  for (const Sleeper* sleeper : sleepers) {
    next = std::min(next, sleeper->end);
  }
  standing = std::max(standing.load(), next);
  return std::erase_if(sleepers, [](const Sleeper* sleeper) {
    bool isDue = sleeper->end <= standing;
    if (isDue) {
      eventfd_write(sleeper->bell, 1);
    }
    return isDue;
  });
}

}  // namespace

TestClock::TestClock() {
  standing = Now();
  owner = gettid();
}

void TestClock::AddSleep(int seconds) { asleep += seconds * Second; }

TestClock::~TestClock() {
  ahead = standing - RealTime(CLOCK_MONOTONIC);
  owner = 0;
}

/// Each thread has numbers of its own, as nobody knows which of them is quicker.
std::random_device::result_type std::random_device::_M_getval() {
  static std::atomic<int> threads = 0;
  thread_local std::mt19937 numbers = [] {
    const char* chance = getenv("CHANCE");
    std::string seed = std::to_string(threads++) + '/' + (chance ? chance : "");
    std::seed_seq letters(seed.begin(), seed.end());
    return std::mt19937(letters);
  }();
  return numbers();
}

extern "C" {

int clock_gettime(clockid_t clock, timespec* time) noexcept {
  bool isOfDay = clock == CLOCK_REALTIME || clock == CLOCK_REALTIME_COARSE;
  if (!isOfDay && clock != CLOCK_MONOTONIC && clock != CLOCK_MONOTONIC_COARSE && clock != CLOCK_MONOTONIC_RAW &&
      clock != CLOCK_BOOTTIME) {
    return static_cast<int>(syscall(SYS_clock_gettime, clock, time));
  }
  static const Nanoseconds Begin = RealTime(CLOCK_REALTIME) - RealTime(CLOCK_MONOTONIC);
  *time = ToTimespec(Now() + (isOfDay ? Begin : 0) + (isOfDay || clock == CLOCK_BOOTTIME ? asleep.load() : 0));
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
  Nanoseconds end = standing + time->tv_sec * Second + time->tv_nsec;
  ++naps;
  do {
    WaitForOthers();
  } while (GoOn(end) || standing < end);
  ++naps;
  return 0;
}

int poll(pollfd* files, nfds_t count, int timeout) {
  if (!owner || timeout == 0) {
    return PollReally(files, count, timeout);
  }
  Sleeper self(timeout < 0 ? std::numeric_limits<Nanoseconds>::max() : standing + timeout * Millisecond);
  std::vector<pollfd> all(files, files + count);
  all.push_back({self.bell, POLLIN, 0});
  {
    std::lock_guard lock(mutex);
    sleepers.push_back(&self);
  }
  int ready = 0;
  while ((ready = PollReally(all.data(), all.size(), timeout)) == 0) {
    // If the owner waits for something else than time, it goes on as usual. While he sleeps, that is up to him alone:
    // where the machine is busy, much more has passed there than here.
    unsigned before = naps;
    if (before % 2 == 0 && others.Rest() && naps == before) {
      GoOn(self.end);
    }
  }
  ++wakings;
  {
    std::lock_guard lock(mutex);
    std::erase(sleepers, &self);
  }
  std::copy_n(all.begin(), count, files);
  return ready - (all.back().revents != 0);
}

int epoll_wait(int file, epoll_event* events, int count, int timeout) {
  pollfd any{file, POLLIN, 0};
  if (owner && timeout != 0) {
    poll(&any, 1, timeout);
    timeout = 0;
  }
  return epoll_pwait(file, events, count, timeout, nullptr);
}

/// The end is a time of this clock. That of the machine may be past it, and who has waited in vain would try again at
/// once, for ever: he never rests, so time never goes on.
int pthread_cond_timedwait(pthread_cond_t* condition, pthread_mutex_t* mutex, const timespec* end) {
  timespec now{};
  clock_gettime(CLOCK_REALTIME, &now);
  Nanoseconds rest = (end->tv_sec - now.tv_sec) * Second + end->tv_nsec - now.tv_nsec;
  timespec realEnd = ToTimespec(RealTime(CLOCK_MONOTONIC) + std::max(rest, Millisecond));
  return pthread_cond_clockwait(condition, mutex, CLOCK_MONOTONIC, &realEnd);
}

/// Without such timers all wait in the functions above.
int timerfd_create(int, int) noexcept {
  errno = ENOSYS;
  return -1;
}
}
