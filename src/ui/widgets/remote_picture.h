#pragma once

#include "client.h"
#include "engine/scene/graphics.h"
#include "services/pictures/key_value_cache.h"

namespace client {

/// Shows a picture as soon as it has been downloaded. Requesting another picture cancels the download.
///
///   <RemotePicture id="gift" spinner="wheel"/>
///
///   bool isShown = co_await _gift->Show([&](CancellationToken token) { return _images->Load(url, token); });
class RemotePicture : public Picture {
 public:
  using Handle = CacheEntryHandle<draw::Picture>;

  /// Calls `load` immediately, and shows the picture that it returns. Returns false if there is none. The task is
  /// cancelled if Show is called again.
  template <class Load>
  Task<bool> Show(const Load& load) {
    Clear();
    // Cancel both tasks, not only the download. This works even if their results have arrived in the same frame.
    return ShowWhenLoaded(load(CancellationToken(_cancellation)).WithCancellation(_cancellation))
        .WithCancellation(_cancellation);
  }

  void Clear();

  void OnDestroy() override { _cancellation.Cancel(); }

 private:
  Task<bool> ShowWhenLoaded(Task<Handle> load);
  void ShowSpinner(bool isShown);

  Setting<Node*> _spinner{"spinner"};
  CancellationSource _cancellation;
};

}  // namespace client
