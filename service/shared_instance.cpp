#include "shared_instance.h"

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

#include <chrono>
#include <csignal>
#include <system_error>
#include <thread>

namespace service {

namespace {

constexpr struct flock WholeFileLock{.l_type = F_WRLCK, .l_whence = SEEK_SET, .l_start = 0, .l_len = 0, .l_pid = 0};

int Open(const std::filesystem::path& file) {
  int descriptor = open(file.c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0600);
  if (descriptor < 0) {
    throw std::system_error(errno, std::generic_category(), file);
  }
  return descriptor;
}

}  // namespace

SharedInstance::SharedInstance(const std::filesystem::path& folder) {
  std::filesystem::create_directories(folder);
  _runningFile = Open(folder / "running");
  _clientsFile = Open(folder / "clients");
}

std::optional<std::string> SharedInstance::FindUrlOrAcquireLock() const {
  constexpr int MaxAttempts = 500;
  for (int i = 0; i < MaxAttempts; ++i) {
    if (TryLock()) {
      return std::nullopt;
    }
    if (std::optional<std::string> url = ReadAnnouncedUrl()) {
      return url;
    }
    std::this_thread::sleep_for(std::chrono::milliseconds(20));  // the other process is starting or ending
  }
  throw std::runtime_error(
      "another instance uses this folder but can't be reached, perhaps because one of them runs in a container");
}

bool SharedInstance::TryLock() const {
  struct flock lock = WholeFileLock;
  return fcntl(_runningFile, F_SETLK, &lock) == 0;
}

/// Returns nothing until the process that holds the lock on `running` has written its URL there. Before that, the file
/// may contain the URL of an earlier process.
std::optional<std::string> SharedInstance::ReadAnnouncedUrl() const {
  char text[100] = "";
  pread(_runningFile, text, sizeof text - 1, 0);
  struct flock lock = WholeFileLock;
  fcntl(_runningFile, F_GETLK, &lock);  // gets the owner of the lock
  std::string line = text;
  std::string ownerPrefix = std::to_string(lock.l_pid) + ' ';
  bool isLocked = lock.l_type != F_UNLCK;
  bool hasOwnerWrittenUrl = line.starts_with(ownerPrefix) && line.ends_with('\n');
  if (!isLocked || !hasOwnerWrittenUrl) {
    return std::nullopt;
  }
  return line.substr(ownerPrefix.size(), line.size() - ownerPrefix.size() - 1);
}

void SharedInstance::Announce(const std::string& url) const {
  std::string line = std::to_string(getpid()) + ' ' + url + '\n';
  if (ftruncate(_runningFile, 0) != 0 || pwrite(_runningFile, line.data(), line.size(), 0) != std::ssize(line)) {
    throw std::system_error(errno, std::generic_category(), "can't save the URL of the service");
  }
}

void SharedInstance::ExitIfUnused() const {
  // Not a lock of the same type as for `running`, because ./run takes it with the shell command flock, and the client
  // inherits it. fcntl locks can't be inherited, but they tell who holds them.
  bool isUnused = flock(_clientsFile, LOCK_EX | LOCK_NB) == 0;
  if (isUnused) {
    kill(getpid(), SIGTERM);
  }
}

}  // namespace service
