/*
 * Starts other programs and shares memory with one of them. The client creates a SharedMemory of a
 * given size and passes it to HelperProcess, which hands over the descriptor under the fixed
 * number InheritedFd. The helper then maps the same memory through FromClient. StartProgram stands
 * apart: it launches a detached program and keeps no hold on it.
 */
#include "helper_process.h"

#include <spawn.h>
#include <sys/mman.h>
#include <sys/stat.h>
#include <sys/wait.h>
#include <unistd.h>

#include <csignal>
#include <stdexcept>

namespace device {

namespace {

constexpr int InheritedFd = 3;  // the file descriptor of the memory that a helper process inherits from the client

}  // namespace

SharedMemory::SharedMemory(std::size_t size) : _fileDescriptor(memfd_create("shared", MFD_CLOEXEC)) {
  // If memfd_create failed, the descriptor is -1 and ftruncate fails too, so this check covers
  // both.
  if (ftruncate(_fileDescriptor, static_cast<off_t>(size)) != 0) {
    close(_fileDescriptor);
    throw std::runtime_error("can't allocate shared memory");
  }
  Map();
}

SharedMemory::SharedMemory() : _fileDescriptor(InheritedFd) { Map(); }

void SharedMemory::Map() {
  struct stat fileStatus{};
  fstat(_fileDescriptor, &fileStatus);
  // The size comes from the descriptor, so the helper needn't be told it.
  _size = static_cast<std::size_t>(fileStatus.st_size);
  _memory = mmap(nullptr, _size, PROT_READ | PROT_WRITE, MAP_SHARED, _fileDescriptor, 0);
  if (_memory == MAP_FAILED) {
    close(_fileDescriptor);
    throw std::runtime_error("can't map the shared memory");
  }
}

SharedMemory::~SharedMemory() {
  munmap(_memory, _size);
  close(_fileDescriptor);
}

pid_t StartProgram(std::string program, std::string argument) {
  posix_spawn_file_actions_t fileActions;
  posix_spawn_file_actions_init(&fileActions);
  posix_spawn_file_actions_addclosefrom_np(&fileActions, STDERR_FILENO + 1);
  posix_spawnattr_t attributes;
  posix_spawnattr_init(&attributes);
  // In a session of its own, the program doesn't get the SIGHUP that closing the terminal sends.
  posix_spawnattr_setflags(&attributes, POSIX_SPAWN_SETSID);
  char* arguments[] = {program.data(), argument.data(), nullptr};
  pid_t process = -1;
  bool isStarted = posix_spawnp(&process, program.c_str(), &fileActions, &attributes, arguments, environ) == 0;
  posix_spawnattr_destroy(&attributes);
  posix_spawn_file_actions_destroy(&fileActions);
  return isStarted ? process : -1;
}

/// The process only inherits the file descriptor of the shared memory. If it also inherited the client's connections,
/// they would stay open after the client has closed them.
HelperProcess::HelperProcess(const std::string& program, const SharedMemory& memory) {
  posix_spawn_file_actions_t fileActions;
  posix_spawn_file_actions_init(&fileActions);
  // The duplicate doesn't have the close-on-exec flag that memfd_create set, so it stays open in
  // the helper.
  posix_spawn_file_actions_adddup2(&fileActions, memory.FileDescriptor(), InheritedFd);
  posix_spawn_file_actions_addclosefrom_np(&fileActions, InheritedFd + 1);
  std::string path = "./" + program;
  char* arguments[] = {path.data(), nullptr};
  if (posix_spawn(&_process, path.c_str(), &fileActions, nullptr, arguments, environ) != 0) {
    _process = -1;
  }
  posix_spawn_file_actions_destroy(&fileActions);
}

HelperProcess::~HelperProcess() {
  if (!HasExited()) {
    kill(_process, SIGKILL);
    waitpid(_process, nullptr, 0);
  }
}

bool HelperProcess::HasExited() {
  // waitpid returns 0 while the process runs. After any other result the system may reuse the id,
  // so it is dropped and the destructor can't kill an unrelated process.
  if (_process > 0 && waitpid(_process, nullptr, WNOHANG) != 0) {
    _process = -1;
  }
  return _process < 0;
}

}  // namespace device
