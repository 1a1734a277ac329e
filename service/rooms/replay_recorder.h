#pragma once

#include <filesystem>

#include "data/replay.h"
#include "service/games/quarn_match.h"

namespace service {

struct Sitter;

/// Writes card games down, so that they can be watched later with the developers' console.
class ReplayRecorder {
 public:
  ReplayRecorder(std::filesystem::path folder, const data::QuarnSettings& settings)
      : _folder(std::move(folder)), _settings(settings) {}

  /// Notes how the table is now. Each game begins with the first note after the last one was saved.
  void Note(const QuarnMatch& match, const std::vector<Sitter>& sitters, std::int64_t milliseconds);

  bool IsNoting() const { return !_replay.RoomUpdates.empty(); }

  /// Of all games only the newest are kept.
  void Save();

 private:
  static constexpr std::size_t MostFiles = 20;

  const std::filesystem::path _folder;
  const data::QuarnSettings _settings;
  data::QuarnGameReplayData _replay;
};

}  // namespace service
