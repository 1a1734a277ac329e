#pragma once

#include <deque>
#include <set>

#include "client.h"
#include "data/mails.h"
#include "engine/core/scope.h"
#include "util/operation_result.h"
#include "util/refresher.h"

namespace client {

class IMailHandler;
class MailsServerMethods;
class SocialSocketActions;

/// Loads the player's mail, and shows one message at a time while the lobby is open and nothing covers it. Bans and
/// warnings are shown immediately.
class PlayerMailbox : public Service {
 public:
  PlayerMailbox();

  void OnStart() override;

  /// Raised when there is mail to be shown.
  Event<> MailEnqueued;

  Task<> LoadNewMails() { return _refresher.Refresh(); }

  /// Shows all loaded mail, and completes when the player has seen it. If this is already running, waits for it.
  Task<> HandleUnprocessedMails(CancellationToken token = {});

  /// Marks the mail as seen, so that the server does not send it again.
  Task<OperationResult> ProcessMailAsync(int mailId);

  // Pausing takes effect before the next message is shown. The current popup stays open.
  void PauseMailHandling();
  void ResumeMailHandling();

 private:
  void OnNewMail(const data::Mail& mail);
  bool IsPaused() const { return _pause && !_pause->IsSet(); }
  void Store(const std::vector<data::Mail>& mails);
  Task<> HandleAll(CancellationToken token);
  Task<bool> Handle(data::Mail mail, CancellationToken token);

  Scope& _scope = Scope::Current();
  Inject<MailsServerMethods> _server;
  Inject<SocialSocketActions> _social;
  std::deque<data::Mail> _mails;  // not yet seen; the first one may be open
  std::set<int> _handledMailIds;  // ids of mail that the player has seen but the server may still send
  std::optional<Task<>> _handlingTask;
  std::optional<CompletionSource<>> _pause;  // set when the pause ends
  Refresher _refresher;
};

}  // namespace client
