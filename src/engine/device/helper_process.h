#pragma once

#include <sys/types.h>

#include <cstddef>
#include <string>

namespace device {

/// Memory that the client shares with a helper process.
class SharedMemory {
 public:
  explicit SharedMemory(std::size_t size);
  static SharedMemory FromClient() { return SharedMemory(); }  // in the helper process
  SharedMemory(const SharedMemory&) = delete;
  SharedMemory& operator=(const SharedMemory&) = delete;
  ~SharedMemory();

  void* Get() const { return _memory; }
  int FileDescriptor() const { return _fileDescriptor; }

 private:
  SharedMemory();

  void Map();

  int _fileDescriptor;
  std::size_t _size = 0;
  void* _memory = nullptr;
};

/// Starts a program that may run for days after the client has exited, even if the terminal is closed. The program
/// inherits no open files, because an inherited file lock would keep the player's account locked. Returns the process
/// id, or -1 if the program cannot be started.
pid_t StartProgram(std::string program, std::string argument);

/// Runs a program from the client's folder in a separate process, so that it can neither block nor crash the client,
/// for example when it draws a malformed animation. Platforms that do not allow this must run the code on a thread
/// instead.
class HelperProcess {
 public:
  HelperProcess(const std::string& program, const SharedMemory& memory);
  HelperProcess(const HelperProcess&) = delete;
  HelperProcess& operator=(const HelperProcess&) = delete;
  ~HelperProcess();  // kills the process

  bool HasExited();  // also true if it crashed or could not be started

 private:
  pid_t _process = -1;
};

}  // namespace device
