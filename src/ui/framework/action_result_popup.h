#pragma once

#include "popup_base.h"
#include "ui/states/states.h"
#include "ui/widgets/localized_text.h"
#include "util/operation_result.h"

namespace client {

class PresetsService;

/// A toast that shows the result of an operation. Opened by IUIController::EnqueueResultPopup.
class ActionResultPopup : public PopupBase {
 public:
  void Initialize(const OperationResult& result);

  const std::string& ErrorKey() const { return _resultKey; }

  HandleBackButtonResult HandleBackButton() override { return HandleBackButtonResult::PassThrough; }
  void OnActivate() override {
    PopupBase::OnActivate();
    Start(CloseAfterDelaySilent(_seconds));
  }

 private:
  std::optional<SoundType> OpenSound() const override { return _openSound; }

  Inject<PresetsService> _presets;
  Child<States> _severityStates{"look"};
  Child<LocalizedText> _text{"text"};
  Setting<float> _seconds{"seconds", 2};
  std::string _resultKey;
  std::optional<SoundType> _openSound;
};

}  // namespace client
