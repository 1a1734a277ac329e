/*
 * Calls Load on the registered storages when asked, then looks after each tick for unsaved changes
 * and writes them. One failed write holds back the next passes for all storages, not just the
 * failed one, for RetrySeconds.
 */
#include "json_storages_manager.h"

#include "engine/core/log.h"
#include "util/json_storage.h"

namespace client {

void JsonStoragesManager::LoadAll() {
  for (JsonStorage* storage : _storages) {
    storage->Load();
  }
}

void JsonStoragesManager::OnPostTick() {
  if (Loop::Current().RealTime.Now() < _nextRetryTime) {
    return;
  }
  for (JsonStorage* storage : _storages) {
    if (storage->HasUnsavedChanges()) {
      Save(*storage);
    }
  }
}

void JsonStoragesManager::Save(JsonStorage& storage) {
  try {
    storage.Save();
    LogInfo("Saved storage: {0}", storage.FileName().string());
    _hasFailed = false;
  } catch (const std::exception&) {
    // Logs only the first failure in a row; a successful save of any storage resets this.
    if (!_hasFailed) {
      LogException(std::current_exception());
    }
    _hasFailed = true;
    _nextRetryTime = Loop::Current().RealTime.Now() + RetrySeconds;
  }
}

}  // namespace client
