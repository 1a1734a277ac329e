#pragma once

#include <sys/types.h>

#include <cstddef>
#include <string>

namespace device {

/// Memory that a program of the client's own shares with it.
class SharedMemory {
 public:
  explicit SharedMemory(std::size_t size);
  SharedMemory();  // in that program: the one that it got
  SharedMemory(const SharedMemory&) = delete;
  SharedMemory& operator=(const SharedMemory&) = delete;
  ~SharedMemory();

  void* Get() const { return _memory; }
  int File() const { return _file; }

 private:
  void Map();

  int _file;
  std::size_t _size = 0;
  void* _memory = nullptr;
};

/// Starts a program that may stay for days after the client. So it gets none of its files, as an account is in use
/// while its own is locked, and does not end with its terminal. Gives -1 if there is no such program.
pid_t StartProgram(std::string program, std::string argument);

/// Runs one of the programs that lie beside the client, so that the client neither waits for it nor falls with it.
/// Where a device has no further processes, a thread has to do.
class HelperProcess {
 public:
  HelperProcess(const std::string& program, const SharedMemory& memory);
  HelperProcess(const HelperProcess&) = delete;
  HelperProcess& operator=(const HelperProcess&) = delete;
  ~HelperProcess();  // ends it, whatever it does

  bool IsOver();  // also when it has crashed, or is not there

 private:
  pid_t _process = -1;
};

}  // namespace device
