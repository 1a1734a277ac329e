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
  } else if (_handled.insert(mail.Id).second) {
    Start(Handle(mail, {}));
  }
}

Task<> PlayerMailbox::LoadNewMails(CancellationToken token) {
  auto result = co_await _server->GetMails(token);
  if (!result.Success()) {
    if (result.Status != RequestStatus::Cancelled) {
      LogError("Fail load player mails");
      Start(LoadLater());
    }
    co_return;
  }
  bool hasNew = false;
  for (const data::Mail& mail : result.Item.Mails) {
    bool isKnown = _handled.contains(mail.Id) || std::ranges::find(_mails, mail.Id, &data::Mail::Id) != _mails.end();
    if (!isKnown) {
      _mails.push_back(mail);
      hasNew = true;
    }
  }
  if (hasNew) {
    MailEnqueued.Raise();
  }
}

Task<> PlayerMailbox::LoadLater() {
  constexpr double Seconds = 2;
  if (_willLoad.Claim()) {
    co_await Delay(Seconds);
    _willLoad.Release();
    co_await LoadNewMails();
  }
}

Task<> PlayerMailbox::HandleUnprocessedMails(CancellationToken token) {
  if (!_handling || _handling->IsDone()) {
    _handling = HandleAll(token);
  }
  return *_handling;
}

Task<> PlayerMailbox::HandleAll(CancellationToken token) {
  while (!_mails.empty()) {
    while (_pause && !_pause->IsSet()) {  // again, as another pause may have begun before this goes on
      co_await _pause->Wait(token);
    }
    bool isAnswered = _handled.contains(_mails.front().Id);  // though its popup went before the service had said so
    if (token.IsCancelled() || (!isAnswered && !co_await Handle(_mails.front(), token))) {
      co_return;  // it is shown again when somebody comes back
    }
    _handled.insert(_mails.front().Id);
    _mails.pop_front();
  }
}

/// One that can't be shown is left to the next start, so that it holds up no other.
Task<bool> PlayerMailbox::Handle(data::Mail mail, CancellationToken token) {
  for (IMailHandler* handler : _scope.GetAll<IMailHandler>()) {
    if (handler->Handles(mail.Type)) {
      try {
        co_return co_await handler->Handle(mail, token);
      } catch (const std::exception& failure) {
        LogError("Fail handle mails: {0}", failure.what());
        co_return !token.IsCancelled();
      }
    }
  }
  LogError("Unknown MailType: {0}", static_cast<int>(mail.Type));
  co_return true;
}

Task<OperationResult> PlayerMailbox::ProcessMailAsync(int mailId) {
  RequestResult answer = co_await _server->ProcessMail(mailId);
  if (answer.Success()) {
    _handled.insert(mailId);
  }
  co_return ToOperationResult(answer);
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
