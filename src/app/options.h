#pragma once

#include <string>

namespace client {

/// Command-line options.
///
///   client --service URL --certificate FILE [--game quarn|domino] [--data FOLDER [--tour FOLDER]]
///          [--keyboard FRACTION]
///   client quarn://LINK    sends a link to the running clients
struct Options {
  std::string service;          // URL of the service
  std::string certificateFile;  // certificate that the client trusts for a local service
  std::string game = "quarn";
  std::string data;          // where the client stores its files; if empty, the user's default folder for them
  std::string tourFolder;    // where the tour saves its screenshots; if empty, the client opens a window
  float keyboardHeight = 0;  // fraction of the screen that a simulated on-screen keyboard covers
  std::string link;          // deep link from the system, to be sent to the running clients

  /// Throws std::invalid_argument for unknown options and invalid values.
  static Options Read(int count, const char* const* arguments);
};

}  // namespace client
