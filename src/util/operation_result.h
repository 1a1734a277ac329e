#pragma once

#include <string>
#include <utility>

namespace client {

struct RequestResult;
template <class T>
struct RequestResultOf;

/// How something has ended that the player is told of.
struct OperationResult {
  bool Success = false;
  std::string Key;      // one of ResultKeys or another, which chooses the text for the player; or empty
  std::string Message;  // for the log

  std::string ToText() const;
};

/// How something has ended, with what has come of it.
template <class T>
struct OperationResultOf : OperationResult {
  T Item{};

  OperationResultOf() = default;
  OperationResultOf(OperationResult result, T item = {}) : OperationResult(std::move(result)), Item(std::move(item)) {}

  /// None if it has failed.
  const T* TryGetItem() const { return Success ? &Item : nullptr; }
};

OperationResult ToOperationResult(const RequestResult& result);

template <class T>
OperationResultOf<T> ToOperationResult(const RequestResultOf<T>& result) {
  return {ToOperationResult(static_cast<const RequestResult&>(result)), result.Item};
}

}  // namespace client
