#pragma once

#include "engine/ui/controls.h"
#include "imail_handler.h"
#include "ui/framework/popup_base.h"

namespace client {

class FlyingCoins;
class PlayerMailbox;

/// A mail that stays until the player has answered it with its one button, "accept", and the service knows of that.
/// Then what the mail brings flies to where the player keeps it.
class AnyMailPopup : public PopupBase {
 protected:
  /// What is logged when the service does not take the answer.
  explicit AnyMailPopup(std::string_view failure, ScreenLayer layer = ScreenLayer::Popup);

  void SetMail(int id, std::vector<data::ResourceData> rewards);

  Child<Button> _accept{"accept"};

 private:
  Task<> Accept();

  Inject<PlayerMailbox> _mailbox;
  Inject<FlyingCoins> _flyingCoins;
  std::string_view _failure;
  int _mailId = 0;
  int _failures = 0;
  std::vector<data::ResourceData> _rewards;
};

/// One with this record as its payload.
template <class Payload>
class MailPopup : public AnyMailPopup {
 public:
  void Initialize(const data::Mail& mail) {
    json::Result<Payload> payload = mail.GetPayload<Payload>();
    if (!payload) {
      throw std::runtime_error(payload.error);
    }
    if constexpr (requires { payload->Rewards; }) {
      SetMail(mail.Id, payload->Rewards);
    } else {
      SetMail(mail.Id, {});
    }
    Show(*payload, mail.Type);
  }

 protected:
  using AnyMailPopup::AnyMailPopup;

  virtual void Show(const Payload& payload, data::MailType type) = 0;
};

/// Shows mails of these types in a popup.
template <class Popup, data::MailType... Types>
class MailPopupHandler : public Service, public IMailHandler {
 public:
  bool Handles(data::MailType type) const override { return ((type == Types) || ...); }

  Task<bool> Handle(data::Mail mail, CancellationToken token) override {
    auto* popup = _uiController->EnqueuePopup<Popup>(mail, {.cancellation = token});
    if (!popup) {
      throw std::runtime_error("there is no popup for it");
    }
    bool isAnswered = co_await popup->Completion();
    co_return isAnswered || !token.IsCancelled();
  }

 private:
  Inject<IUIController> _uiController;
};

}  // namespace client
