#pragma once

#include <optional>
#include <string_view>

namespace data {
enum class LogPriority;
}  // namespace data

namespace client {

/// Provides the priority with which each server error is logged.
class ILogPriorities {
 public:
  virtual ~ILogPriorities() = default;

  /// Returns std::nullopt for unknown errors.
  virtual std::optional<data::LogPriority> TryGetErrorPriority(std::string_view key) const = 0;
};

}  // namespace client
