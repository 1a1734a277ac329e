#pragma once

#include <algorithm>
#include <vector>

#include "client.h"
#include "engine/core/object.h"

namespace client {

/// A list of handlers that implement the interface T.
///
///   _lobby->LobbyActionsHandlers.Add(this);
///   LobbyActionsHandlers.Invoke(&ILobbyActionsHandler::OnNewBetAvailable, message);
template <class T>
class ActionHandlersContainer {
 public:
  /// Adds a handler, or moves it to the end if it is already in the list. Handlers are removed automatically when they
  /// are destroyed.
  template <class Handler>
  void Add(Handler* handler) {
    Remove(handler);
    _handlers.push_back({handler, handler});
  }

  void Remove(const T* handler) {
    std::erase_if(_handlers, [&](const Entry& entry) { return !entry.owner || entry.handler == handler; });
  }

  /// Calls all current handlers. They may add and remove handlers, because this works on a copy of the list. If one
  /// throws, the exception is logged and the others are still called.
  template <class... Parameters, class... Arguments>
  void Invoke(void (T::*operation)(Parameters...), const Arguments&... arguments) {
    for (const Entry& entry : std::vector(_handlers)) {
      try {
        if (entry.owner) {
          (entry.handler->*operation)(arguments...);
        }
      } catch (...) {
        LogException(std::current_exception());
      }
    }
  }

  bool AllOf(bool (T::*predicate)()) {
    return std::ranges::all_of(std::vector(_handlers),
                               [&](const Entry& entry) { return !entry.owner || (entry.handler->*predicate)(); });
  }

 private:
  struct Entry {
    WeakRef<Object> owner;  // the same object as `handler`; tells whether it still exists
    T* handler;
  };

  std::vector<Entry> _handlers;
};

}  // namespace client
