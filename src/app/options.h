#pragma once

#include <string>

namespace client {

/// What the command line says.
///
///   client --service URL --certificate FILE [--game quarn|domino] [--data FOLDER] [--tour FOLDER]
///          [--keyboard SHARE]
///   client quarn://LINK    hands a link to the clients that run
struct Options {
  std::string service;      // its address
  std::string certificate;  // the file with the certificate by which a local service is trusted
  std::string game = "quarn";
  std::string data;        // where the client keeps its files; without it that is the user's own place for them
  std::string tour;        // where the tour leaves its pictures; without it there is a window
  double callTimeout = 6;  // in seconds, in which the service has to answer
  float keyboard = 0;      // how much of the screen the keyboard covers while the player writes, as on a phone
  std::string link;        // which the system has opened

  /// Throws std::invalid_argument for what it does not know.
  static Options Read(int count, const char* const* arguments);
};

}  // namespace client
