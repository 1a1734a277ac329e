#include "popup_base.h"

#include "services/analytics/anal_service.h"
#include "services/sounds/sound_type.h"
#include "services/sounds/sounds_and_vibrations.h"

namespace client {

std::optional<SoundType> PopupBase::OpenSound() const { return SoundType::PopupBaseOpen; }

std::optional<SoundType> PopupBase::CloseSound() const { return SoundType::PopupBaseClose; }

void PopupBase::PlaySound(std::optional<SoundType> sound) {
  if (sound) {
    _sounds->Play(*sound);
  }
}

void PopupBase::Close() {
  if (!IsCompleted()) {
    PlaySound(CloseSound());
    _completion.Set(true);
  }
}

void PopupBase::CloseAfterDelay(double seconds) {
  PlaySound(CloseSound());
  Start(CloseAfterDelaySilent(seconds));
}

Task<> PopupBase::CloseAfterDelaySilent(double seconds) {
  co_await Delay(seconds);
  CloseSilent();
}

void PopupBase::SetPopupCancellation(const CancellationToken& token) {
  token.OnCancelled(this, [this] { _completion.Set(false); });
}

void PopupBase::OnActivate() {
  SetActive(true);
  AnimateIn();
  PlaySound(OpenSound());
  _analytics->LogPopupShown(ClassName());
}

void PopupBase::OnRemove() { BeginClosing(); }

}  // namespace client
