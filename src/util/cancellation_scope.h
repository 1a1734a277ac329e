#pragma once

#include "client.h"
#include "engine/core/task.h"

namespace client {

/// Cancels the pending tasks of a list row when the row is reused for another item:
///
///   Task<> FriendRow::Load(std::int64_t playerId) {
///     _item.CancelPending();
///     _photo->SetAvatar(co_await _item.Await(_profiles->GetPhoto(playerId)));  // only runs for the latest player
///   }
class CancellationScope {
 public:
  /// Cancels all tasks that were started before this call.
  void CancelPending() {
    CancellationSource previous = _cancellation;
    _cancellation = CancellationSource();
    previous.Cancel();  // comes last, because a handler may use or destroy this scope
  }

  /// Returns a token for functions that take a CancellationToken.
  const CancellationToken& Token() const { return _cancellation; }

  template <class T>
  Task<T> Await(Task<T> task) const {
    return std::move(task).WithCancellation(_cancellation);
  }

 private:
  CancellationSource _cancellation;
};

}  // namespace client
