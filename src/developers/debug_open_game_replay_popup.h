#pragma once

#include "data/replay.h"
#include "engine/ui/controls.h"
#include "ui/framework/popup_base.h"

namespace device {
class FilePicker;
}  // namespace device

namespace client {

class ReplayRoom;

/// Lets a developer choose the file of a recorded card game and watch it.
class DebugOpenGameReplayPopup : public PopupBase {
 public:
  DebugOpenGameReplayPopup();

 private:
  Task<> PickFile();
  void ProcessPickedFile(const std::string& path);
  void Open();

  Inject<device::FilePicker> _filePicker;
  Inject<ReplayRoom> _replayRoom;
  Child<Text> _fileName{"fileName"};
  Child<Button> _openButton{"open"};
  std::optional<data::QuarnGameReplayData> _replay;
};

}  // namespace client
