#pragma once

#include "client.h"
#include "engine/core/task.h"

namespace client {

/// Tells a row whether it still shows the item that it was given: a list hands rows over to other items, also while one
/// waits for an answer.
///
///   Task<> FriendRow::Load(std::int64_t playerId) {
///     _item.Change();
///     _photo->SetAvatar(co_await _item.Await(_profiles->GetPhoto(playerId)));  // comes here only for this player
///   }
class ShownItem {
 public:
  /// Whoever still waits for something about the item before is cancelled.
  void Change() { std::exchange(_end, {}).Cancel(); }

  /// For calls that can be cancelled themselves.
  const CancellationToken& Token() const { return _end; }

  template <class T>
  Task<T> Await(Task<T> task) const {
    return std::move(task).While(_end);
  }

 private:
  CancellationSource _end;
};

}  // namespace client
