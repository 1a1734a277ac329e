#pragma once

#include <unordered_map>

#include "client.h"
#include "engine/core/scope.h"

namespace client {

/// Routes updates to the commands that apply them to a model, so that the sender does not need to know who owns the
/// model. The type of an update determines which commands run.
///
///   pipe->RegisterCommand<data::PlayerNameData>(this, &ProfileStore::AcceptName);
template <class Model>
class DataPipe : public Service {
 public:
  /// Commands run in registration order. They are removed when their owners are destroyed.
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
  std::unordered_map<const Type*, std::shared_ptr<void>> _commands;  // an Event<Data> for each type of data
};

}  // namespace client
