#pragma once

#include "screen_base.h"
#include "ui/widgets/dialog_frame.h"

namespace client {

enum class SoundType;
class SoundsAndVibrations;

/// Base class of dialogs, which are windows in front of a screen. The template of a dialog puts the content into a
/// frame:
///
///   <LeaveDialog anchor="fill">
///     <Use template="Dialog" id="frame" title.key="ui.leave.title">
///       <LocalizedText style="body" key="ui.leave.text"/>
///     </Use>
///   </LeaveDialog>
class DialogBase : public ScreenBase {
 public:
  void MuteSounds() { _withSound = false; }

  void OnActivate() override;
  void OnRemove() override;

 protected:
  virtual std::optional<SoundType> OpenSound() const;
  virtual std::optional<SoundType> CloseSound() const;

 private:
  void PlaySound(std::optional<SoundType> sound);

  Inject<SoundsAndVibrations> _sounds;
  bool _withSound = true;
};

}  // namespace client
