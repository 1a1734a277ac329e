/*
 * Makes the first process that uses a folder the service, and lets later ones find its URL. Find
 * either takes the lock on `running` or returns the URL that the lock's owner has written there
 * with Announce. The process that got the lock must call Announce, or the others give up after
 * about 10 seconds (500 tries, 20 ms apart).
 */
#include "sharing.h"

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
  int opened = open(file.c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0600);
  if (opened < 0) {
    throw std::system_error(errno, std::generic_category(), file);
  }
  return opened;
}

}  // namespace

Sharing::Sharing(const std::filesystem::path& folder)
    : _running((std::filesystem::create_directories(folder), Open(folder / "running"))),
      _clients(Open(folder / "clients")) {}

std::optional<std::string> Sharing::Find() const {
  constexpr int MostTries = 500;
  for (int i = 0; i < MostTries; ++i) {
    struct flock lock{.l_type = F_WRLCK, .l_whence = SEEK_SET, .l_start = 0, .l_len = 0, .l_pid = 0};
    if (fcntl(_running, F_SETLK, &lock) == 0) {
      return {};
    }
    char text[100] = "";
    pread(_running, text, sizeof text - 1, 0);
    // Replaces `lock` with the lock that is in the way, including its owner's process id, or sets
    // F_UNLCK if it is gone by now.
    fcntl(_running, F_GETLK, &lock);
    std::string line = text;
    std::string owner = std::to_string(lock.l_pid) + ' ';
    // The file may still hold the line of an earlier process, so its id must be the owner's. The
    // line break at the end shows that the line is complete.
    if (lock.l_type != F_UNLCK && line.starts_with(owner) && line.ends_with('\n')) {
      return line.substr(owner.size(), line.size() - owner.size() - 1);
    }
    std::this_thread::sleep_for(std::chrono::milliseconds(20));  // it is about to start or to end
  }
  throw std::runtime_error("another one uses its folder but can't be reached, as if one of them ran in a container");
}

void Sharing::Announce(const std::string& url) const {
  std::string line = std::to_string(getpid()) + ' ' + url + '\n';
  if (ftruncate(_running, 0) != 0 || pwrite(_running, line.data(), line.size(), 0) != std::ssize(line)) {
    throw std::system_error(errno, std::generic_category(), "the address can't be written");
  }
}

void Sharing::EndWithClients() const {
  std::thread([clients = _clients] {
    // Blocks until no process holds a shared lock. If no client has taken one yet, this succeeds
    // immediately and ends the process.
    if (flock(clients, LOCK_EX) == 0) {
      kill(getpid(), SIGTERM);
    }
  }).detach();
}

}  // namespace service
