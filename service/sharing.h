#pragma once

#include <filesystem>
#include <optional>
#include <string>

namespace service {

/// Lets all clients of a machine use one service. In its folder are two files: `running` is locked by the service and
/// has its address, and each client holds a shared lock on `clients`. Locks end with their processes, however that
/// comes.
class Sharing {
 public:
  explicit Sharing(const std::filesystem::path& folder);
  Sharing(const Sharing&) = delete;
  Sharing& operator=(const Sharing&) = delete;

  /// The address of the service that runs. If there is none, this process is to be it. Throws if one runs that does not
  /// tell it in time.
  std::optional<std::string> Find() const;

  void Announce(const std::string& url) const;

  /// Ends this process as soon as there is no client any more.
  void EndWithClients() const;

 private:
  // Never closed, so that those who come wait until this process has ended.
  int _running;
  int _clients;
};

}  // namespace service
