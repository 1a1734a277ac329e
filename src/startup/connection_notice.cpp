/*
 * Forwards both calls to ConnectionLostPopup with the same UI controller and keeps no state.
 */
#include "connection_notice.h"

#include "ui/framework/connection_lost_popup.h"

namespace client {

void ConnectionNotice::Show() { ConnectionLostPopup::Show(*_uiController); }

void ConnectionNotice::Close() { ConnectionLostPopup::Complete(*_uiController); }

}  // namespace client
