#pragma once

#include "data/replay.h"
#include "engine/ui/controls.h"
#include "ui/framework/popup_base.h"

namespace device {
class UserFiles;
}  // namespace device

namespace client {

class ReplayRoom;

/// Lets a developer choose a file with a card game that was written down, and watch it.
class DebugOpenGameReplayPopup : public PopupBase {
 public:
  DebugOpenGameReplayPopup();

 private:
  Task<> PickFile();
  void ProcessPickedFile(const std::string& path);
  void Open();

  Inject<device::UserFiles> _files;
  Inject<ReplayRoom> _replayRoom;
  Child<Text> _fileName{"fileName"};
  Child<Button> _open{"open"};
  std::optional<data::QuarnGameReplayData> _replay;
};

}  // namespace client
