#pragma once

#include <filesystem>

#include "data/replay.h"
#include "service/games/quarn_match.h"

namespace service {

struct RoomPlayer;

/// Records card games, so that developers can replay them in the client's developer console.
class ReplayRecorder {
 public:
  ReplayRecorder(std::filesystem::path folder, const data::QuarnSettings& settings)
      : _folder(std::move(folder)), _settings(settings) {}

  /// Records the current state of the table. The first call after Save starts a new replay.
  void Record(const QuarnMatch& match, const std::vector<RoomPlayer>& roomPlayers, std::int64_t milliseconds);

  bool IsRecording() const { return !_replay.RoomUpdates.empty(); }

  /// Ends the recording, saves it to a file, and deletes the oldest files.
  void Save();

 private:
  static constexpr std::size_t MaxFiles = 20;

  void DeleteOldFiles() const;

  const std::filesystem::path _folder;
  const data::QuarnSettings _settings;
  data::QuarnGameReplayData _replay;
};

}  // namespace service
