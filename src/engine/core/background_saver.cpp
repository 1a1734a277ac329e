/*
 * Saves changes on a worker thread, with at most one background loop at a time. Version numbers
 * show which state has been saved, so changes made during a save lead to another round.
 */
#include "background_saver.h"

namespace core {

void BackgroundSaver::ScheduleSave() {
  ++_version;
  if (!_isSaving) {
    Start(SaveInBackground());
  }
}

Task<> BackgroundSaver::SaveInBackground() {
  constexpr double RetrySeconds = 1;
  _isSaving = true;
  bool hasFailed = false;
  while (HasUnsavedChanges()) {
    co_await (hasFailed ? Delay(RetrySeconds) : EndOfFrame());
    try {
      co_await RunOnWorker(PrepareSaveIfNewer());
      hasFailed = false;
    } catch (const std::exception&) {
      // Logs just the first of several failures in a row.
      if (!hasFailed) {
        LogException(std::current_exception());
      }
      hasFailed = true;
    }
  }
  _isSaving = false;
}

std::function<void()> BackgroundSaver::PrepareSaveIfNewer() const {
  // PrepareSave() runs here, before the worker starts. If version 6 is already saved, a late
  // version 5 is skipped.
  return [progress = _progress, version = _version, save = PrepareSave()] {
    std::scoped_lock lock(progress->mutex);
    if (progress->savedVersion < version) {  // Save() may have overtaken the worker thread
      save();
      progress->savedVersion = version;
    }
  };
}

void BackgroundSaver::OnDispose() {
  if (HasUnsavedChanges()) {
    Save();
  }
}

}  // namespace core
