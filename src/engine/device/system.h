#pragma once

#include "engine/core/task.h"

namespace device {

std::string GetClipboard();
void SetClipboard(const std::string& text);

/// Opens a page in the user's browser. Returns false if there is no browser. Throws if the URL is not http or https.
core::Task<bool> OpenUrl(std::string url);

}  // namespace device
