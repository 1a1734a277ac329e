/*
 * Resolves the name of a sound once, when the attachment is built, and plays that sound on each
 * click while the control on the same node is interactable.
 */
#include "click_sound.h"

#include "engine/json/json.h"
#include "services/sounds/sound_type.h"
#include "services/sounds/sounds_and_vibrations.h"

namespace client {

SoundType ClickSound::ParseSoundType(const std::string& name) {
  const json::Enumeration& sounds = json::EnumerationOf<SoundType>();
  std::optional<int> sound = sounds.Find(name);
  bool hasExactName = sound && sounds.NameOf(*sound) == name;  // Find ignores case
  if (!hasExactName) {
    throw std::invalid_argument("unknown sound " + name);
  }
  return static_cast<SoundType>(*sound);
}

void ClickSound::OnClick(const Pointer&) {
  auto* control = GetNode().Find<Control>();
  // Without a sounds service or a control, clicks stay silent.
  if (_sounds && control && control->IsInteractable()) {
    _sounds->Play(_sound);
  }
}

}  // namespace client
