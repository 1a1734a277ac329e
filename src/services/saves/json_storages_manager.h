#pragma once

#include "client.h"
#include "engine/core/scope.h"

namespace client {

class JsonStorage;

/// Loads all saves at the start, and writes those that have changed at the end of a frame. It has to be the last that
/// is registered with an OnPostTick, so that it finds all changes of the frame.
class JsonStoragesManager : public Service {
 public:
  void LoadAll();

 private:
  static constexpr double RetrySeconds = 1;

  void OnPostTick() override;
  void Save(JsonStorage& storage);

  std::vector<JsonStorage*> _storages = Scope::Current().GetAll<JsonStorage>();
  double _nextTry = 0;  // after a failure, in real time
  bool _hasFailed = false;
};

}  // namespace client
