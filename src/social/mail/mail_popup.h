#pragma once

#include "engine/ui/controls.h"
#include "imail_handler.h"
#include "ui/framework/popup_base.h"

namespace client {

class FlyingCoins;
class PlayerMailbox;

/// A popup for a mail message, with a single "accept" button. Stays open until the server confirms that the message was
/// read. Then the rewards fly to the player's balance.
class MailPopupBase : public PopupBase {
 protected:
  /// `failureMessage` is logged if the request fails.
  explicit MailPopupBase(std::string_view failureMessage, ScreenLayer layer = ScreenLayer::Popup);

  void SetMail(int id, std::vector<data::ResourceData> rewards);

  Child<Button> _accept{"accept"};

 private:
  Task<> Accept();
  void OnFailure(const OperationResult& result);

  Inject<PlayerMailbox> _mailbox;
  Inject<FlyingCoins> _flyingCoins;
  std::string_view _failureMessage;
  int _mailId = 0;
  int _failureCount = 0;
  std::vector<data::ResourceData> _rewards;
};

/// A popup for mail whose data is a `Payload`.
template <class Payload>
class MailPopup : public MailPopupBase {
 public:
  void Initialize(const data::Mail& mail) {
    json::Result<Payload> payload = mail.GetPayload<Payload>();
    if (!payload) {
      throw std::runtime_error(payload.error);
    }
    if constexpr (requires { payload->Rewards; }) {
      SetMail(mail.Id, payload->Rewards);
    } else {
      SetMail(mail.Id, /*rewards=*/{});
    }
    Show(*payload, mail.Type);
  }

 protected:
  using MailPopupBase::MailPopupBase;

  virtual void Show(const Payload& payload, data::MailType type) = 0;
};

/// Shows mail of certain types in a `Popup`.
template <class Popup, data::MailType... Types>
class MailPopupHandler : public Service, public IMailHandler {
 public:
  bool CanHandle(data::MailType type) const override { return ((type == Types) || ...); }

  Task<bool> Handle(data::Mail mail, CancellationToken token) override {
    auto* popup = _uiController->EnqueuePopup<Popup>(mail, {.cancellation = token});
    if (!popup) {
      throw std::runtime_error("can't open the popup for the mail");
    }
    bool isClosed = co_await popup->Completion();
    bool isCancelled = !isClosed && token.IsCancelled();
    co_return !isCancelled;
  }

 private:
  Inject<IUIController> _uiController;
};

}  // namespace client
