/*
 * Collects the steps of a card game in memory and writes them to a JSON file when the game is
 * saved. Record appends one step per call, and Save needs at least one of them, because the file
 * is named after the timestamp of the first.
 */
#include "replay_recorder.h"

#include <fmt/format.h>

#include "engine/core/file.h"
#include "room.h"

namespace service {

void ReplayRecorder::Record(const QuarnMatch& match, const std::vector<RoomPlayer>& roomPlayers,
                            std::int64_t milliseconds) {
  // Must come before the step is added, since IsRecording only checks whether there are steps.
  if (!IsRecording()) {
    _replay.StartDateTime = json::Date(std::chrono::milliseconds(milliseconds));
    _replay.GameSettings = _settings;
  }
  data::GameReplayStep step = match.MakeReplayStep();
  step.ActionTimestamp = milliseconds;
  for (const RoomPlayer& roomPlayer : roomPlayers) {
    data::GameReplayPlayer& player = step.Players[static_cast<std::size_t>(roomPlayer.seat)];
    player.Id = roomPlayer.Id();
    player.Name = roomPlayer.publicInfo.Name;
    player.Place = roomPlayer.place;
  }
  bool hasStock = _settings.Seats * QuarnPosition::HandSize < _settings.DeckSize;
  // Seats 0, 1, 2, 3 become 3, 0, 1, 2. This has to follow the loop above, which finds players by
  // seat.
  if (!hasStock) {
    // The last player got the trump, but clients look for it in the first hand. Everybody keeps their neighbours.
    std::ranges::rotate(step.Players, step.Players.end() - 1);
  }
  _replay.RoomUpdates.push_back(std::move(step));
}

void ReplayRecorder::Save() {
  // Emptied first, so the next Record starts a new replay even if writing fails.
  data::QuarnGameReplayData replay = std::exchange(_replay, {});
  std::int64_t startMilliseconds = replay.RoomUpdates.front().ActionTimestamp;
  core::WriteFile(_folder / fmt::format("{}.json", startMilliseconds), json::ToText(replay, json::Plain));
  DeleteOldFiles();
}

void ReplayRecorder::DeleteOldFiles() const {
  std::vector<std::filesystem::path> files;
  for (const auto& file : std::filesystem::directory_iterator(_folder)) {
    files.push_back(file.path());
  }
  std::ranges::sort(files);  // oldest first, because the file names are timestamps
  // Adding to i instead of subtracting from the size avoids an unsigned underflow with fewer than
  // 20 files. Of 23 files, the first 3 are removed.
  for (std::size_t i = 0; i + MaxFiles < files.size(); ++i) {
    std::filesystem::remove(files[i]);
  }
}

}  // namespace service
