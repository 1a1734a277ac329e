#pragma once

#include "client.h"
#include "engine/ui/controls.h"

namespace client {

enum class SoundType;
class SoundsAndVibrations;

/// Lets a button, a toggle or a slider be heard.  <ClickSound sound="DropDown"/>
class ClickSound : public Attachment {
 public:
  void OnClick(const Pointer&) override;

 private:
  InjectIfAny<SoundsAndVibrations> _sounds;
  SoundType _sound = Parsed(*Setting<std::string>("sound", "GeneralButton"));

  static SoundType Parsed(const std::string& name);
};

}  // namespace client
