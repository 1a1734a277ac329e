#pragma once

#include <optional>
#include <string_view>

namespace data {
enum class LogPriority;
}  // namespace data

namespace client {

/// Knows how loudly the errors of the server are logged.
class ILogPriorities {
 public:
  virtual ~ILogPriorities() = default;

  /// None for an error that nobody has thought of.
  virtual std::optional<data::LogPriority> TryGetErrorPriority(std::string_view key) const = 0;
};

}  // namespace client
