#pragma once

#include "client.h"
#include "engine/scene/graphics.h"
#include "services/pictures/key_value_cache.h"

namespace client {

/// A picture that has to be loaded first. A new one overtakes the one before, however long that takes.
///
///   <RemotePicture id="gift" spinner="wheel"/>
///
///   bool isShown = co_await _gift->Show([&](CancellationToken token) { return _images->Load(url, token); });
class RemotePicture : public Picture {
 public:
  using Handle = CacheEntryHandle<draw::Picture>;

  /// Tells whether there was a picture. Whoever waits is cancelled when another one is asked for. `load` is called at
  /// once.
  template <class Load>
  Task<bool> Show(const Load& load) {
    Clear();
    return ShowWhenLoaded(load(CancellationToken(_end)).While(_end)).While(_end);
  }

  void Clear();

  void OnDestroy() override { _end.Cancel(); }

 private:
  Task<bool> ShowWhenLoaded(Task<Handle> load);
  void ShowSpinner(bool isShown);

  Setting<Node*> _spinner{"spinner"};
  CancellationSource _end;
};

}  // namespace client
