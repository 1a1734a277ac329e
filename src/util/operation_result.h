#pragma once

#include <string>
#include <utility>

namespace client {

struct RequestResult;
template <class T>
struct RequestResultOf;

/// The result of an operation. IUIController::EnqueueResultPopup shows it to the player.
struct OperationResult {
  bool Success = false;
  std::string Key;      // selects the text for the player; usually one of ResultKeys, or empty
  std::string Message;  // for the log

  std::string ToText() const;
};

/// The result of an operation that returns an item.
template <class T>
struct OperationResultOf : OperationResult {
  T Item{};

  OperationResultOf() = default;
  OperationResultOf(OperationResult result, T item = {}) : OperationResult(std::move(result)), Item(std::move(item)) {}

  /// Returns null if the operation failed.
  const T* TryGetItem() const { return Success ? &Item : nullptr; }
};

OperationResult ToOperationResult(const RequestResult& result);

template <class T>
OperationResultOf<T> ToOperationResult(const RequestResultOf<T>& result) {
  return {ToOperationResult(result.WithoutItem()), result.Item};
}

/// Like ToOperationResult, but for a failure that is shown to the player: some need a key that the server doesn't send.
OperationResult ExplainFailure(const RequestResult& result);

}  // namespace client
