#include "action_result_popup.h"

#include "services/configs/presets_service.h"
#include "services/sounds/sound_type.h"

namespace client {

void ActionResultPopup::Initialize(const OperationResult& result) {
  using enum data::ErrorSeverity;
  const data::ResultPreset& preset = _presets->ResultsPresets.GetResultPresetOrDefault(result.Key);
  if (preset.Severity == Ignore) {
    CloseSilent();
    return;
  }
  _errorKey = result.Key;
  _severityStates->ApplyItems(preset.Severity);
  _text->SetText(preset.TextKey);
  _openSound = preset.Severity == Error     ? SoundType::ActionResultPopupError
               : preset.Severity == Success ? SoundType::ActionResultPopupSuccess
                                            : SoundType::ActionResulPopupDefault;
}

}  // namespace client
