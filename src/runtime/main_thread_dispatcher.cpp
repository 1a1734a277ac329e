/*
 * Takes the queued actions in batches until none is left, and logs a std::exception so that the
 * remaining actions still run.
 */
#include "main_thread_dispatcher.h"

#include "engine/core/log.h"

namespace client {

void MainThreadDispatcher::OnPostTick() {
  while (_actions.Size() > 0) {
    for (const auto& action : _actions.TakeAll()) {
      try {
        action();
      } catch (const std::exception& exception) {
        LogError("Exception in MainThreadSocketsDispatcher action: {0}", exception.what());
      }
    }
  }
}

}  // namespace client
