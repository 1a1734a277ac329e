#pragma once

#include "data/resources.h"
#include "dialog_base.h"
#include "ui/widgets/colored_button.h"
#include "ui/widgets/currency_widgets.h"
#include "ui/widgets/text_container_with_copy.h"

namespace client {

struct ConfigurableDialogButtonSettings {
  std::string TextKey{};
  std::string FallbackText{};
  ColoredButtonColor Color = ColoredButtonColor::Green;
  std::function<void()> OnClickAction{};
  bool CloseDialogOnClick = true;
  std::string LinkUrl{};  // opened when the button is clicked
};

/// The contents of a ConfigurableDialog. Lines that have neither a key nor text are hidden.
struct ConfigurableDialogSettings {
  std::string HeaderTextKey{};
  std::string HeaderText{};
  std::string TitleTextKey{};
  std::string TitleText{};
  std::string BodyTextKey{};
  std::vector<std::string> BodyTextParams{};  // for {0}, {1} and so on
  std::string BodyText{};
  std::optional<std::int64_t> PlayerId{};
  bool CanCloseByClickOnBackground = true;
  bool ShowCloseButton = true;
  std::optional<int> ShowCloseButtonSecondsDelay{};
  std::vector<data::ResourceData> Rewards{};
  std::vector<ConfigurableDialogButtonSettings> Buttons{};
  std::function<void()> OnClose{};
};

/// A general-purpose dialog for cases that don't need their own template:
///
///   ConfigurableDialog::Show(*_uiController, {.HeaderTextKey = "ui.exit.title", .Buttons = {{.TextKey = "ui.exit"}}});
class ConfigurableDialog : public DialogBase {
 public:
  /// Opens a dialog with these settings. Reuses one that is already open, unless `options.once` is false.
  static ConfigurableDialog* Show(IUIController& uiController, const ConfigurableDialogSettings& settings,
                                  const ScreenOptions& options = {});

  void SetValue(const ConfigurableDialogSettings& settings);

  void Close() override;

 private:
  void ShowRewards(const std::vector<data::ResourceData>& rewards);
  void ShowButtons(const std::vector<ConfigurableDialogButtonSettings>& buttons);
  void ShowCloseButton(const ConfigurableDialogSettings& settings);
  void OnButtonClicked(const ConfigurableDialogButtonSettings& button);

  Child<LocalizedText> _title{"title"};
  Child<LocalizedText> _body{"body"};
  Child<TextContainerWithCopy> _playerId{"playerId"};
  Child<Node> _rewards{"rewards"};
  Child<Node> _buttons{"buttons"};
  Setting<int> _maxRewards{"maxRewards", 6};
  Setting<int> _maxButtons{"maxButtons", 3};
  std::function<void()> _onClose;
};

/// Returns the settings for a dialog that asks the player whether to cancel a friend request.
ConfigurableDialogSettings CancelFriendRequest(class LocalizationService& localization, const std::string& playerName,
                                               std::function<void()> onCancelFriendshipConfirmed);

}  // namespace client
