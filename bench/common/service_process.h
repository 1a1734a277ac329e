#pragma once

#include <filesystem>
#include <string>

#include "service/server.h"

namespace bench {

/// Runs the local service in a child process on one core. Create it before this process starts any threads, because it
/// forks.
class ServiceProcess {
 public:
  ServiceProcess();
  ServiceProcess(const ServiceProcess&) = delete;
  ServiceProcess& operator=(const ServiceProcess&) = delete;
  ~ServiceProcess();

  const std::string& Url() const { return _url; }
  const std::string& Certificate() const { return _identity.certificate; }

  /// The service's data folder, where benchmarks can store files as well. Deleted with this object.
  const std::filesystem::path& Folder() const { return _folder; }

  double GetCpuSeconds() const;

 private:
  std::filesystem::path _folder;
  net::Identity _identity = net::MakeIdentity();
  int _pid = -1;
  std::string _url;
};

}  // namespace bench
