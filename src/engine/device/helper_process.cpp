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

constexpr int Given = 3;  // the file of the memory that a program gets

}  // namespace

SharedMemory::SharedMemory(std::size_t size) : _file(memfd_create("shared", MFD_CLOEXEC)) {
  if (ftruncate(_file, static_cast<off_t>(size)) != 0) {
    close(_file);
    throw std::runtime_error("there is no more memory to share");
  }
  Map();
}

SharedMemory::SharedMemory() : _file(Given) { Map(); }

void SharedMemory::Map() {
  struct stat state{};
  fstat(_file, &state);
  _size = static_cast<std::size_t>(state.st_size);
  _memory = mmap(nullptr, _size, PROT_READ | PROT_WRITE, MAP_SHARED, _file, 0);
  if (_memory == MAP_FAILED) {
    close(_file);
    throw std::runtime_error("there is no memory to share");
  }
}

SharedMemory::~SharedMemory() {
  munmap(_memory, _size);
  close(_file);
}

pid_t StartProgram(std::string program, std::string argument) {
  posix_spawn_file_actions_t files;
  posix_spawn_file_actions_init(&files);
  posix_spawn_file_actions_addclosefrom_np(&files, STDERR_FILENO + 1);
  posix_spawnattr_t session;
  posix_spawnattr_init(&session);
  posix_spawnattr_setflags(&session, POSIX_SPAWN_SETSID);
  char* arguments[] = {program.data(), argument.data(), nullptr};
  pid_t process = -1;
  bool isStarted = posix_spawnp(&process, program.c_str(), &files, &session, arguments, environ) == 0;
  posix_spawnattr_destroy(&session);
  posix_spawn_file_actions_destroy(&files);
  return isStarted ? process : -1;
}

/// It gets no other files of the client, or connections would stay open when the client closes them.
HelperProcess::HelperProcess(const std::string& program, const SharedMemory& memory) {
  posix_spawn_file_actions_t files;
  posix_spawn_file_actions_init(&files);
  posix_spawn_file_actions_adddup2(&files, memory.File(), Given);
  posix_spawn_file_actions_addclosefrom_np(&files, Given + 1);
  std::string path = "./" + program;
  char* arguments[] = {path.data(), nullptr};
  if (posix_spawn(&_process, path.c_str(), &files, nullptr, arguments, environ) != 0) {
    _process = -1;
  }
  posix_spawn_file_actions_destroy(&files);
}

HelperProcess::~HelperProcess() {
  if (!IsOver()) {
    kill(_process, SIGKILL);
    waitpid(_process, nullptr, 0);
  }
}

bool HelperProcess::IsOver() {
  if (_process > 0 && waitpid(_process, nullptr, WNOHANG) != 0) {
    _process = -1;
  }
  return _process < 0;
}

}  // namespace device
