#pragma once

#include <string>

namespace device {

// What the client asks of the system around it.

std::string GetClipboard();
void SetClipboard(const std::string& text);

/// Opens a page in the user's browser. Tells whether it is one: only http and https are opened.
bool OpenUrl(const std::string& url);

/// Does nothing where the device cannot.
void Vibrate(int milliseconds);

}  // namespace device
