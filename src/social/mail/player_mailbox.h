#pragma once

#include <deque>
#include <set>

#include "client.h"
#include "data/mails.h"
#include "engine/core/scope.h"
#include "util/atomic_bool.h"
#include "util/operation_result.h"

namespace client {

class IMailHandler;
class MailsServerMethods;
class SocialSocketActions;

/// The mails of the service to the player. They are shown one after the other, when somebody lets them: the lobby does,
/// while nothing else is open there. Only bans and warnings come at once, wherever the player is.
class PlayerMailbox : public Service {
 public:
  void OnStart() override;

  /// There are new ones to be shown.
  Event<> MailEnqueued;

  Task<> LoadNewMails(CancellationToken token = {});

  /// Shows all that have been loaded, and ends when the player has seen them, whoever has begun with them.
  Task<> HandleUnprocessedMails(CancellationToken token = {});

  /// Tells the service that the player has seen a mail, which then does not come again.
  Task<OperationResult> ProcessMailAsync(int mailId);

  // Between two mails. What is shown stays.
  void PauseMailHandling();
  void ResumeMailHandling();

 private:
  void OnNewMail(const data::Mail& mail);
  Task<> LoadLater();
  Task<> HandleAll(CancellationToken token);
  Task<bool> Handle(data::Mail mail, CancellationToken token);

  Scope& _scope = Scope::Current();
  Inject<MailsServerMethods> _server;
  Inject<SocialSocketActions> _social;
  std::deque<data::Mail> _mails;  // the first one is shown
  std::set<int> _handled;         // which the service may still send
  std::optional<Task<>> _handling;
  AtomicBool _willLoad;
  std::optional<CompletionSource<>> _pause;
};

}  // namespace client
