#include "player_mailbox.h"

#include "imail_handler.h"
#include "net/hubs/social_socket_actions.h"
#include "net/rest/methods/mails_server_methods.h"

namespace client {

void PlayerMailbox::OnStart() {
  auto load = [this] { Start(LoadNewMails()); };
  _social->MailReceived.Add(this, &PlayerMailbox::OnNewMail);
  _social->SeasonStarted.Add(this, load);
  _social->BreakthroughReceived.Add(this, load);
  _social->GrandTournamentSeasonRotated.Add(this, load);
}

void PlayerMailbox::OnNewMail(const data::Mail& mail) {
  if (mail.Type != data::MailType::PlayerBan) {
    Start(LoadNewMails());
  } else if (_handledMailIds.insert(mail.Id).second) {
    Start(Handle(mail, {}));
  }
}

Task<> PlayerMailbox::LoadNewMails(CancellationToken token) {
  auto result = co_await _server->GetMails(token);
  if (!result.Success()) {
    if (result.Status != RequestStatus::Cancelled) {
      LogError("Fail load player mails");
      Start(LoadAfterDelay());
    }
    co_return;
  }
  bool hasNewMail = false;
  for (const data::Mail& mail : result.Item.Mails) {
    bool isKnown =
        _handledMailIds.contains(mail.Id) || std::ranges::find(_mails, mail.Id, &data::Mail::Id) != _mails.end();
    if (!isKnown) {
      _mails.push_back(mail);
      hasNewMail = true;
    }
  }
  if (hasNewMail) {
    MailEnqueued.Raise();
  }
}

Task<> PlayerMailbox::LoadAfterDelay() {
  constexpr double Seconds = 2;
  if (_isReloadScheduled.Claim()) {
    co_await Delay(Seconds);
    _isReloadScheduled.Release();
    co_await LoadNewMails();
  }
}

Task<> PlayerMailbox::HandleUnprocessedMails(CancellationToken token) {
  if (!_handlingTask || _handlingTask->IsDone()) {
    _handlingTask = HandleAll(token);
  }
  return *_handlingTask;
}

Task<> PlayerMailbox::HandleAll(CancellationToken token) {
  while (!_mails.empty()) {
    while (_pause && !_pause->IsSet()) {  // a loop, because another pause may have started before this resumes
      co_await _pause->Wait(token);
    }
    // The server may have confirmed the mail after its popup was cancelled.
    bool isHandled = _handledMailIds.contains(_mails.front().Id);
    if (token.IsCancelled() || (!isHandled && !co_await Handle(_mails.front(), token))) {
      co_return;  // the next call shows the mail again
    }
    _handledMailIds.insert(_mails.front().Id);
    _mails.pop_front();
  }
}

/// Skips mail that can't be shown until the next start, so that it does not block the rest.
Task<bool> PlayerMailbox::Handle(data::Mail mail, CancellationToken token) {
  for (IMailHandler* handler : _scope.GetAll<IMailHandler>()) {
    if (handler->CanHandle(mail.Type)) {
      try {
        co_return co_await handler->Handle(mail, token);
      } catch (const std::exception& exception) {
        LogError("Fail handle mails: {0}", exception.what());
        co_return !token.IsCancelled();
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
  if (!_pause || _pause->IsSet()) {
    _pause.emplace();
  }
}

void PlayerMailbox::ResumeMailHandling() {
  if (_pause) {
    _pause->Set();
  }
}

}  // namespace client
