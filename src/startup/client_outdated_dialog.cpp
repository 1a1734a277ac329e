/*
 * Shows the update dialog, or refreshes the one that is already open, with texts and buttons from
 * the server. The update status decides both how the dialog is opened and whether it has a close
 * button. The last status is kept in the dialog itself, which lets repeated calls with the same
 * status end early.
 */
#include "client_outdated_dialog.h"

namespace client {

void ClientOutdatedDialog::Show(IUIController& uiController, const data::ClientOutdatedInfoResponse& info,
                                std::optional<std::int64_t> playerId, ColoredButtonColor buttonColor) {
  constexpr int CloseButtonDelaySeconds = 5;
  bool isOptional = info.Status == data::UpdateClientStatus::SoftUpdate;
  auto* dialog =
      isOptional ? uiController.PushScreen<ClientOutdatedDialog>() : uiController.ShowExclusive<ClientOutdatedDialog>();
  // A new dialog has no stored status, so it never equals the incoming one and the dialog gets
  // filled. An open dialog is filled again only when the status differs.
  if (!dialog || dialog->_shownStatus == info.Status) {  // it may already have been open
    return;
  }
  dialog->_shownStatus = info.Status;
  ConfigurableDialogSettings settings{.HeaderTextKey = "ui.modal.title.update_title",
                                      .TitleTextKey = info.TitleKey,
                                      .TitleText = info.Title,
                                      .BodyTextKey = info.TextKey,
                                      .BodyText = info.Text,
                                      .PlayerId = playerId,
                                      .ShowCloseButton = isOptional,
                                      .ShowCloseButtonSecondsDelay = CloseButtonDelaySeconds};
  for (const data::ClientOutdatedButton& button : info.Buttons) {
    // A click on a button leaves the dialog open, so a required update still blocks the client
    // after its link is followed.
    settings.Buttons.push_back({.TextKey = button.TextKey,
                                .FallbackText = button.Text,
                                .Color = buttonColor,
                                .CloseDialogOnClick = false,
                                .LinkUrl = button.Link});
  }
  dialog->SetValue(settings);
}

}  // namespace client
