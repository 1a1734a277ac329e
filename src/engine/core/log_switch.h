#pragma once

namespace core {

/// Without it nobody is told anything. It is on until somebody turns it off.
void SetLogging(bool isOn);
bool IsLogging();

}  // namespace core
