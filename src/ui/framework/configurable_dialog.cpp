#include "configurable_dialog.h"

#include "services/texts/localization_service.h"
#include "util/text_helper.h"

namespace client {

ConfigurableDialog* ConfigurableDialog::Show(IUIController& uiController, const ConfigurableDialogSettings& settings,
                                             const ScreenOptions& options) {
  auto* dialog = uiController.PushScreen<ConfigurableDialog>(options);
  if (dialog) {
    dialog->SetValue(settings);
  }
  return dialog;
}

void ConfigurableDialog::SetValue(const ConfigurableDialogSettings& settings) {
  _playerId->SetActive(settings.PlayerId.has_value());
  if (settings.PlayerId) {
    _playerId->ShowPlayerId(*settings.PlayerId);
  }
  LocalizedText& header = _frame->Title();
  ShowTextIfAny(header, settings.HeaderTextKey, settings.HeaderText);
  ShowTextIfAny(*_title, settings.TitleTextKey, settings.TitleText);
  ShowTextIfAny(*_body, settings.BodyTextKey, settings.BodyText, settings.BodyTextParams);
  ShowRewards(settings.Rewards);
  ShowButtons(settings.Buttons);
  _onClose = settings.OnClose;
  _closesOnBackgroundClick = settings.CanCloseByClickOnBackground;
  ShowCloseButton(settings);
}

void ConfigurableDialog::ShowCloseButton(const ConfigurableDialogSettings& settings) {
  if (settings.ShowCloseButton && settings.ShowCloseButtonSecondsDelay) {
    _frame->ShowCloseButtonAfter(*settings.ShowCloseButtonSecondsDelay);
  } else {
    _frame->ShowCloseButton(settings.ShowCloseButton);
  }
}

void ConfigurableDialog::ShowRewards(const std::vector<data::ResourceData>& rewards) {
  _rewards->DestroyChildren();
  _rewards->SetActive(!rewards.empty());
  for (const data::ResourceData& reward : rewards | std::views::take(*_maxRewards)) {
    Make<ResourceRewardComponent>(*_rewards).ShowShortReward(reward);
  }
}

void ConfigurableDialog::ShowButtons(const std::vector<ConfigurableDialogButtonSettings>& buttons) {
  _buttons->DestroyChildren();
  _buttons->SetActive(!buttons.empty());
  for (const ConfigurableDialogButtonSettings& button : buttons) {
    if (std::ssize(_buttons->Children()) == *_maxButtons) {
      LogError("Too many buttons in dialog, no room for button {0} Max count is {1}", button.TextKey, *_maxButtons);
      continue;
    }
    auto& coloredButton = Make<ColoredButton>(*_buttons);
    coloredButton.SetValue(button.TextKey, button.Color, button.FallbackText);
    coloredButton.GetButton().Clicked.Add(this, [this, button] { OnButtonClicked(button); });
  }
}

void ConfigurableDialog::OnButtonClicked(const ConfigurableDialogButtonSettings& button) {
  if (button.OnClickAction) {
    button.OnClickAction();
  }
  if (!button.LinkUrl.empty()) {
    _uiController->OpenUrl(button.LinkUrl);
  }
  if (button.CloseDialogOnClick) {
    Close();
  }
}

void ConfigurableDialog::Close() {
  DialogBase::Close();
  if (_onClose) {
    _onClose();
  }
}

ConfigurableDialogSettings CancelFriendRequest(LocalizationService& localization, const std::string& playerName,
                                               std::function<void()> onCancelFriendshipConfirmed) {
  std::string question = localization.GetTranslation("ui.modal.text.cancel_friend_request_confirm");
  std::string warning = localization.GetTranslation("ui.modal.text.cancel_friend_request_timeout");
  return {.HeaderTextKey = "ui.modal.title.cancel_friend_request",
          .BodyText = question + " <color=white><b>" + EscapeMarkup(playerName) + "</b></color>? " + warning,
          .Buttons = {{.TextKey = "ui.modal.button.cancel"},
                      {.TextKey = "ui.modal.button.friend_delete_accept",
                       .Color = ColoredButtonColor::Red,
                       .OnClickAction = std::move(onCancelFriendshipConfirmed)}}};
}

}  // namespace client
