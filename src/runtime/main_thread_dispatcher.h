#pragma once

#include <functional>

#include "client.h"
#include "engine/core/scope.h"
#include "engine/net/mailbox.h"

namespace client {

/// Runs actions on the main thread. Can be used from any thread.
class IMainThreadDispatcher {
 public:
  virtual ~IMainThreadDispatcher() = default;

  /// Runs `action` at the end of the frame, after all actions enqueued earlier.
  virtual void Enqueue(std::function<void()> action) = 0;
};

class MainThreadDispatcher : public Service, public IMainThreadDispatcher {
 public:
  void Enqueue(std::function<void()> action) override { _actions.Put(std::move(action)); }

  /// Runs all enqueued actions, including any that are enqueued while it runs.
  void OnPostTick() override;

 private:
  net::Mailbox<std::function<void()>> _actions;
};

}  // namespace client
