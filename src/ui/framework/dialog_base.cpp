#include "dialog_base.h"

#include "services/sounds/sound_type.h"
#include "services/sounds/sounds_and_vibrations.h"

namespace client {

void DialogBase::OnActivate() {
  PlaySound(OpenSound());
  ScreenBase::OnActivate();
}

void DialogBase::OnRemove() {
  PlaySound(CloseSound());
  ScreenBase::OnRemove();
}

std::optional<SoundType> DialogBase::OpenSound() const { return SoundType::DialogBaseOpen; }

std::optional<SoundType> DialogBase::CloseSound() const { return SoundType::DialogBaseClose; }

void DialogBase::PlaySound(std::optional<SoundType> sound) {
  if (_withSound && sound) {
    _sounds->Play(*sound);
  }
}

}  // namespace client
