#pragma once

#include "client.h"
#include "engine/ui/controls.h"

namespace client {

enum class SoundType;
class SoundsAndVibrations;

/// Plays a sound when a button, a toggle or a slider is clicked.  <ClickSound sound="DropDown"/>
class ClickSound : public Attachment {
 public:
  void OnClick(const Pointer&) override;

 private:
  InjectOptional<SoundsAndVibrations> _sounds;
  SoundType _sound = ParseSoundType(*Setting<std::string>("sound", "GeneralButton"));

  static SoundType ParseSoundType(const std::string& name);
};

}  // namespace client
