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

int Open(const std::filesystem::path& file) {
  int descriptor = open(file.c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0600);
  if (descriptor < 0) {
    throw std::system_error(errno, std::generic_category(), file);
  }
  return descriptor;
}

}  // namespace

SharedInstance::SharedInstance(const std::filesystem::path& folder)
    : _runningFile((std::filesystem::create_directories(folder), Open(folder / "running"))),
      _clientsFile(Open(folder / "clients")) {}

std::optional<std::string> SharedInstance::FindOrAcquire() const {
  constexpr int MaxAttempts = 500;
  for (int i = 0; i < MaxAttempts; ++i) {
    struct flock lock{.l_type = F_WRLCK, .l_whence = SEEK_SET, .l_start = 0, .l_len = 0, .l_pid = 0};
    if (fcntl(_runningFile, F_SETLK, &lock) == 0) {
      return {};
    }
    char text[100] = "";
    pread(_runningFile, text, sizeof text - 1, 0);
    fcntl(_runningFile, F_GETLK, &lock);
    std::string line = text;
    std::string owner = std::to_string(lock.l_pid) + ' ';
    if (lock.l_type != F_UNLCK && line.starts_with(owner) && line.ends_with('\n')) {
      return line.substr(owner.size(), line.size() - owner.size() - 1);
    }
    std::this_thread::sleep_for(std::chrono::milliseconds(20));  // the other process is starting or ending
  }
  throw std::runtime_error(
      "another instance uses this folder but can't be reached, perhaps because one of them runs in a container");
}

void SharedInstance::Announce(const std::string& url) const {
  std::string line = std::to_string(getpid()) + ' ' + url + '\n';
  if (ftruncate(_runningFile, 0) != 0 || pwrite(_runningFile, line.data(), line.size(), 0) != std::ssize(line)) {
    throw std::system_error(errno, std::generic_category(), "can't save the URL of the service");
  }
}

void SharedInstance::ExitWithLastClient() const {
  std::thread([clients = _clientsFile] {
    if (flock(clients, LOCK_EX) == 0) {
      kill(getpid(), SIGTERM);
    }
  }).detach();
}

}  // namespace service
