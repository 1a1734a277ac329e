#include "player_mailbox.h"

#include "imail_handler.h"
#include "net/hubs/social_socket_actions.h"
#include "net/rest/methods/mails_server_methods.h"

namespace client {

PlayerMailbox::PlayerMailbox()
    : _refresher([this] { return _server->GetMails(); }, [this](const auto& response) { Store(response.Item.Mails); }) {
}

void PlayerMailbox::OnStart() {
  _social->MailReceived.Add(this, &PlayerMailbox::OnNewMail);
  _refresher.RefreshOn(_social->ResyncNeeded);
  // The rewards for these events are sent by mail.
  _refresher.RefreshAfterRandomDelayOn(_social->SeasonStarted, _social->BreakthroughReceived,
                                       _social->GrandTournamentSeasonRotated);
}

/// Handles bans and warnings immediately, instead of adding them to the queue. Both have the type PlayerBan.
void PlayerMailbox::OnNewMail(const data::Mail& mail) {
  if (mail.Type != data::MailType::PlayerBan) {
    Start(_refresher.RefreshAfterRandomDelay());  // not at once, because all players may have received this mail
    return;
  }
  bool isNew = _handledMailIds.insert(mail.Id).second;
  if (isNew) {
    Start(Handle(mail, CancellationToken()));
  }
}

void PlayerMailbox::Store(const std::vector<data::Mail>& mails) {
  _mails.assign(mails.begin(), mails.end());
  std::erase_if(_mails, [this](const data::Mail& mail) { return _handledMailIds.contains(mail.Id); });
  if (!_mails.empty()) {
    MailEnqueued.Raise();
  }
}

Task<> PlayerMailbox::HandleUnprocessedMails(CancellationToken token) {
  if (!_handlingTask || _handlingTask->IsDone()) {
    _handlingTask = HandleAll(token);
  }
  return *_handlingTask;
}

/// Shows all loaded mail, one message at a time. If it is cancelled, the next call shows the current message again.
Task<> PlayerMailbox::HandleAll(CancellationToken token) {
  while (!_mails.empty()) {
    if (IsPaused()) {
      co_await _pause->Wait(token);
      continue;  // another pause may have started, and the mail may have changed
    }
    if (token.IsCancelled()) {
      co_return;
    }
    data::Mail mail = _mails.front();
    // If the popup was cancelled just after the player had accepted the mail, ProcessMailAsync() has stored its id.
    bool isAlreadyHandled = _handledMailIds.contains(mail.Id);
    if (!isAlreadyHandled && !co_await Handle(mail, token)) {
      co_return;
    }
    _handledMailIds.insert(mail.Id);  // even if the server has not confirmed it, so that the next load skips it
    std::erase_if(_mails, [&mail](const data::Mail& each) { return each.Id == mail.Id; });
  }
}

/// Shows a message. If this fails, skips the message until the next launch, so that it does not block the others.
Task<bool> PlayerMailbox::Handle(data::Mail mail, CancellationToken token) {
  for (IMailHandler* handler : _scope.GetAll<IMailHandler>()) {
    if (handler->CanHandle(mail.Type)) {
      try {
        co_return co_await handler->Handle(mail, token);
      } catch (const std::exception& exception) {
        LogError("Fail handle mails: {0}", exception.what());
        bool shouldSkipMail = !token.IsCancelled();
        co_return shouldSkipMail;
      }
    }
  }
  LogError("Unknown MailType: {0}", static_cast<int>(mail.Type));
  co_return true;
}

Task<OperationResult> PlayerMailbox::ProcessMailAsync(int mailId) {
  RequestResult response = co_await _server->ProcessMail(mailId);
  if (response.Success()) {
    _handledMailIds.insert(mailId);
  }
  co_return ToOperationResult(response);
}

void PlayerMailbox::PauseMailHandling() {
  if (!IsPaused()) {
    _pause.emplace();
  }
}

void PlayerMailbox::ResumeMailHandling() {
  if (_pause) {
    _pause->Set();
  }
}

}  // namespace client
