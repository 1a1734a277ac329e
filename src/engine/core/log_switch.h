#pragma once

namespace core {

/// Turns all logging on or off. It is on by default.
void SetLogging(bool isEnabled);
bool IsLogging();

}  // namespace core
