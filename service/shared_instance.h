#pragma once

#include <filesystem>
#include <optional>
#include <string>

namespace service {

/// Lets all clients on a machine share one service. The folder contains two files: the service locks `running`, which
/// contains its URL, and each client holds a shared lock on `clients`. The system releases these locks when a process
/// ends, even if it crashes.
class SharedInstance {
 public:
  explicit SharedInstance(const std::filesystem::path& folder);
  SharedInstance(const SharedInstance&) = delete;
  SharedInstance& operator=(const SharedInstance&) = delete;

  /// Returns the URL of the running service. If there is none, locks `running` and returns nothing: this process must
  /// then become the service. Throws if another process holds the lock but doesn't announce its URL in time.
  std::optional<std::string> FindUrlOrAcquireLock() const;

  void Announce(const std::string& url) const;

  /// Ends this process if no client is running. Clients that start in the meantime wait until it has ended.
  void ExitIfUnused() const;

 private:
  bool TryLock() const;
  std::optional<std::string> ReadAnnouncedUrl() const;

  // Never closed, so that the locks are held until this process exits.
  int _runningFile;
  int _clientsFile;
};

}  // namespace service
