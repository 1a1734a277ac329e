#pragma once

#include <functional>

#include "client.h"
#include "engine/core/scope.h"
#include "engine/net/mailbox.h"

namespace client {

/// Takes work from any thread to the main thread.
class IMainThreadDispatcher {
 public:
  virtual ~IMainThreadDispatcher() = default;

  /// Calls `action` at the end of the frame, after the others that wait.
  virtual void Enqueue(std::function<void()> action) = 0;
};

class MainThreadDispatcher : public Service, public IMainThreadDispatcher {
 public:
  void Enqueue(std::function<void()> action) override { _actions.Put(std::move(action)); }

  /// What is added meanwhile is done, too.
  void OnPostTick() override;

 private:
  net::Mailbox<std::function<void()>> _actions;
};

}  // namespace client
