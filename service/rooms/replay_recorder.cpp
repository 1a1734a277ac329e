#include "replay_recorder.h"

#include <fmt/format.h>

#include "engine/core/file.h"
#include "room.h"

namespace service {

void ReplayRecorder::Note(const QuarnMatch& match, const std::vector<Sitter>& sitters, std::int64_t milliseconds) {
  if (!IsNoting()) {
    _replay.StartDateTime = json::Date(std::chrono::milliseconds(milliseconds));
    _replay.GameSettings = _settings;
  }
  data::GameReplayStep step = match.Write();
  step.ActionTimestamp = milliseconds;
  for (const Sitter& sitter : sitters) {
    if (static_cast<std::size_t>(sitter.seat) < step.Players.size()) {
      data::GameReplayPlayer& player = step.Players[static_cast<std::size_t>(sitter.seat)];
      player.Id = sitter.Id();
      player.Name = sitter.card.Name;
      player.Place = sitter.place;
    }
  }
  _replay.RoomUpdates.push_back(std::move(step));
}

void ReplayRecorder::Save() {
  std::filesystem::create_directories(_folder);
  std::int64_t start = _replay.RoomUpdates.front().ActionTimestamp;
  core::WriteFile(_folder / fmt::format("{}.json", start), json::ToText(std::exchange(_replay, {}), json::Plain));
  std::vector<std::filesystem::path> files;
  for (const auto& file : std::filesystem::directory_iterator(_folder)) {
    files.push_back(file.path());
  }
  std::ranges::sort(files);
  for (std::size_t i = 0; i + MostFiles < files.size(); ++i) {
    std::filesystem::remove(files[i]);
  }
}

}  // namespace service
