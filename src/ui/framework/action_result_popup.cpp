#include "action_result_popup.h"

#include "services/configs/presets_service.h"
#include "services/sounds/sound_type.h"

namespace client {

namespace {

SoundType ToastSoundFor(data::ErrorSeverity severity) {
  switch (severity) {
    case data::ErrorSeverity::Error:
      return SoundType::ActionResultPopupError;
    case data::ErrorSeverity::Success:
      return SoundType::ActionResultPopupSuccess;
    default:
      return SoundType::ActionResulPopupDefault;
  }
}

}  // namespace

void ActionResultPopup::Initialize(const OperationResult& result) {
  const data::ResultPreset& preset = _presets->ResultsPresets.GetResultPresetOrDefault(result.Key);
  if (preset.Severity == data::ErrorSeverity::Ignore) {
    CloseSilent();
    return;
  }
  _resultKey = result.Key;
  _severityStates->ApplyItems(preset.Severity);
  _text->SetText(preset.TextKey);
  _openSound = ToastSoundFor(preset.Severity);
}

}  // namespace client
