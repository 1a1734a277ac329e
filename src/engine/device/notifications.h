#pragma once

#include <map>

#include "engine/core/object.h"
#include "engine/core/task.h"

namespace device {

/// Reminds the user of the application, through the desktop. Where that has no service for it, nothing is shown.
class Notifications : public core::Service {
 public:
  virtual core::Task<bool> AreAllowed() const;

  /// Takes the place of the one with the same id.
  virtual void Schedule(int id, const std::string& title, const std::string& text, double delaySeconds);
  virtual void Cancel(int id) { _waiting.erase(id); }
  virtual void CancelAll() { _waiting.clear(); }

 private:
  struct Waiting {
    Waiting() = default;
    Waiting(const Waiting&) = delete;
    Waiting& operator=(const Waiting&) = delete;
    ~Waiting() { cancellation.Cancel(); }

    core::CancellationSource cancellation;
  };

  core::Task<> ShowLater(std::string title, std::string text, double delaySeconds, core::CancellationToken token);

  std::map<int, Waiting> _waiting;
};

}  // namespace device
