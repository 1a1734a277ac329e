#pragma once

#include <algorithm>
#include <vector>

#include "client.h"
#include "engine/core/object.h"

namespace client {

/// Objects that handle the same calls. T is their interface.
///
///   _lobby->LobbyActionsHandlers.Add(this);
///   LobbyActionsHandlers.Invoke(&ILobbyActionsHandler::OnNewBetAvailable, message);
template <class T>
class ActionHandlersContainer {
 public:
  /// A handler is there once. It goes when it ends.
  template <class Handler>
  void Add(Handler* handler) {
    Remove(handler);
    _handlers.push_back({handler, handler});
  }

  void Remove(const T* handler) {
    std::erase_if(_handlers, [&](const Entry& entry) { return !entry.owner || entry.handler == handler; });
  }

  /// Calls those that are there now. One that fails does not keep the others from it.
  template <class... Parameters, class... Arguments>
  void Invoke(void (T::*operation)(Parameters...), const Arguments&... arguments) {
    for (const Entry& entry : std::vector(_handlers)) {
      try {
        if (entry.owner) {
          (entry.handler->*operation)(arguments...);
        }
      } catch (...) {
        LogFailure(std::current_exception());
      }
    }
  }

  /// Whether all answer yes.
  bool Ask(bool (T::*question)()) {
    return std::ranges::all_of(std::vector(_handlers),
                               [&](const Entry& entry) { return !entry.owner || (entry.handler->*question)(); });
  }

 private:
  struct Entry {
    Ref<Object> owner;
    T* handler;
  };

  std::vector<Entry> _handlers;
};

}  // namespace client
