/*
 * Subscribes a red dot to changes in the number of unread invitations. Visibility comes from the
 * service, not from the number passed to the handler.
 */
#pragma once

#include "invites/table_invites_service.h"
#include "ui/widgets/red_dot.h"

namespace client {

/// The red dot that indicates unread table invitations.
class TableInvitesRedDot : public RedDot, public ITableInvitesUnreadCountActionsHandler {
 public:
  // Members are initialized before the constructor body, so the service can already be used here.
  TableInvitesRedDot() { _tableInvites->TableInvitesUnreadCountActionHandlers.Add(this); }

  void OnTableInvitesUnreadCountUpdated(int) override { UpdateState(); }

 private:
  bool GetIsVisible() const override { return _tableInvites->IsAnyInviteUnread(); }

  Inject<TableInvitesService> _tableInvites;
};

}  // namespace client
