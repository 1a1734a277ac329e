#pragma once

#include <mutex>

#include "loop.h"

namespace core {

/// Base class of services that save their data. This can take longer than a frame, so it happens on a worker thread.
/// All changes of a frame are saved together. Failures are logged once and retried.
class BackgroundSaver : public Service {
 public:
  bool HasUnsavedChanges() const { return _progress->savedVersion != _version; }

  /// Saves all changes on this thread. Throws if that fails.
  void Save() { PrepareSaveIfNewer()(); }

  /// Saves the remaining changes, so that they are there when the service is created again.
  void OnDispose() override;

 protected:
  /// Must be called after every change.
  void ScheduleSave();

 private:
  /// Shared with the worker threads. Saves one version at a time, and never an older one after a newer one.
  struct Progress {
    std::mutex mutex;
    std::atomic<int> savedVersion = 0;
  };

  /// Returns a function that saves the current data. It must capture by value, because it runs on a worker thread.
  virtual std::function<void()> PrepareSave() const = 0;

  /// Like PrepareSave, but the function does nothing if the same or a newer version has already been saved.
  std::function<void()> PrepareSaveIfNewer() const;
  Task<> SaveInBackground();

  std::shared_ptr<Progress> _progress = std::make_shared<Progress>();
  int _version = 0;  // number of changes so far
  bool _isSaving = false;
};

}  // namespace core
