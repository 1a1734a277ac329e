#pragma once

#include "client.h"
#include "engine/core/scope.h"

namespace client {

class JsonStorage;

/// Loads all JSON files with saved data at startup, and saves those that have changed at the end of each frame. Must be
/// registered after all other services with an OnPostTick, so that it also saves the changes that they make there.
class JsonStoragesManager : public Service {
 public:
  void LoadAll();

 private:
  static constexpr double RetrySeconds = 1;

  void OnPostTick() override;
  void Save(JsonStorage& storage);

  std::vector<JsonStorage*> _storages = Scope::Current().GetAll<JsonStorage>();
  double _nextRetryTime = 0;  // set after a failure, in real time
  bool _hasFailed = false;
};

}  // namespace client
