#pragma once

#include <filesystem>
#include <string>

#include "service/server.h"

namespace bench {

/// The local service in a process of its own, which has one core. It must be made before this process has threads.
class ServiceProcess {
 public:
  ServiceProcess();
  ServiceProcess(const ServiceProcess&) = delete;
  ServiceProcess& operator=(const ServiceProcess&) = delete;
  ~ServiceProcess();

  const std::string& Url() const { return _url; }
  const std::string& Certificate() const { return _identity.certificate; }

  /// For files of whoever measures, too.
  const std::filesystem::path& Folder() const { return _folder; }

  /// The seconds that it has worked.
  double Worked() const;

 private:
  std::filesystem::path _folder;
  net::Identity _identity = net::MakeIdentity();
  int _process = -1;
  std::string _url;
};

}  // namespace bench
