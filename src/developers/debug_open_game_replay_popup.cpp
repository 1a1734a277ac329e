#include "debug_open_game_replay_popup.h"

#include <fmt/chrono.h>

#include "engine/core/file.h"
#include "engine/device/user_files.h"
#include "game/screens/quarn_replay.h"
#include "game/screens/replay_room.h"

namespace client {

DebugOpenGameReplayPopup::DebugOpenGameReplayPopup() {
  Child<Button>("select")->Clicked.Add(this, [this] { Start(PickFile()); });
  _open->Clicked.Add(this, &DebugOpenGameReplayPopup::Open);
  _open->SetInteractable(false);
}

Task<> DebugOpenGameReplayPopup::PickFile() {
  std::string path = co_await _files->Choose(device::FileType::Any);
  if (!path.empty()) {
    ProcessPickedFile(path);
  }
}

void DebugOpenGameReplayPopup::ProcessPickedFile(const std::string& path) {
  _replay.reset();
  try {
    _replay = ReadReplay(ReadFile(path).value_or(""));
  } catch (const std::exception& failure) {
    LogWarning("Couldn't read the game: {0}", failure.what());
  }
  _open->SetInteractable(_replay.has_value());
  _fileName->SetText(
      _replay ? fmt::format("Game from {:%d-%m-%y}", std::chrono::floor<std::chrono::seconds>(_replay->StartDateTime))
              : "");
}

void DebugOpenGameReplayPopup::Open() {
  _replayRoom->Open(std::move(*_replay));
  Close();
}

}  // namespace client
