#pragma once

#include "engine/core/task.h"

namespace device {

// What the client asks of the system around it.

std::string GetClipboard();
void SetClipboard(const std::string& text);

/// Opens a page in the user's browser. Tells whether there is one that does. Throws for all but http and https.
core::Task<bool> OpenUrl(std::string url);

}  // namespace device
