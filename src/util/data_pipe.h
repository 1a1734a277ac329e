#pragma once

#include <unordered_map>

#include "client.h"
#include "engine/core/scope.h"

namespace client {

/// Takes updates of a model to those who know how to merge them into it, so that who has an update and who keeps the
/// model need not know each other. Which command gets it depends on the type under which it is accepted.
///
///   pipe->RegisterCommand<data::PlayerNameData>(this, &ProfileStore::AcceptName);
template <class Model>
class DataPipe : public Service {
 public:
  /// Commands run in the order in which they were registered, and go with their owners.
  template <class Data, HasLifetime Owner, class Command>
  void RegisterCommand(const Owner& owner, Command command) {
    std::shared_ptr<void>& commands = _commands[&TypeOf<Data>];
    if (!commands) {
      commands = std::make_shared<Event<Data>>();
    }
    static_cast<Event<Data>*>(commands.get())->Add(owner, std::move(command));
  }

  template <class Data>
  void AcceptData(const Data& data) {
    auto found = _commands.find(&TypeOf<Data>);
    if (found == _commands.end()) {
      LogError("No pipe command found for {0}", TypeOf<Data>.name);
      return;
    }
    static_cast<Event<Data>*>(found->second.get())->Raise(data);
  }

 private:
  std::unordered_map<const Type*, std::shared_ptr<void>> _commands;  // events, by the type of their data
};

}  // namespace client
