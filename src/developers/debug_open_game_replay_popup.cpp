/*
 * Reads a chosen replay file, shows its date and passes the replay to the replay room. The open
 * button is interactive only while a parsed replay is held, and Open() depends on that.
 */
#include "debug_open_game_replay_popup.h"

#include <fmt/chrono.h>

#include "engine/core/file.h"
#include "engine/device/file_picker.h"
#include "game/screens/quarn_replay.h"
#include "game/screens/replay_room.h"

namespace client {

DebugOpenGameReplayPopup::DebugOpenGameReplayPopup() {
  Child<Button>("select")->Clicked.Add(this, [this] { Start(PickFile()); });
  _openButton->Clicked.Add(this, &DebugOpenGameReplayPopup::Open);
  _openButton->SetInteractable(false);
}

Task<> DebugOpenGameReplayPopup::PickFile() {
  std::string path = co_await _filePicker->Choose(device::FileType::Any);
  // An empty path leaves the previously chosen replay in place.
  if (!path.empty()) {
    ProcessPickedFile(path);
  }
}

void DebugOpenGameReplayPopup::ProcessPickedFile(const std::string& path) {
  // Cleared first, so that a file that can't be parsed doesn't leave the earlier replay ready to
  // open.
  _replay.reset();
  try {
    // A file that can't be read is parsed as empty text.
    _replay = ReadReplay(ReadFile(path).value_or(""));
  } catch (const std::exception& exception) {
    LogWarning("Couldn't read the game replay: {0}", exception.what());
  }
  std::string description;
  if (_replay) {
    auto startTime = std::chrono::floor<std::chrono::seconds>(_replay->StartDateTime);
    description = fmt::format("Game from {:%d-%m-%y}", startTime);
  }
  _fileName->SetText(description);
  _openButton->SetInteractable(_replay.has_value());
}

void DebugOpenGameReplayPopup::Open() {
  // Dereferences the replay without a check, then moves it out, so the popup closes right after.
  _replayRoom->Open(std::move(*_replay));
  Close();
}

}  // namespace client
