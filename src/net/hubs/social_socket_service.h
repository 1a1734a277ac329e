#pragma once

#include "net/rest/rest_service.h"
#include "socket_service_base.h"

namespace client {

/// The connection to the server hub for chats and friends, which all games share. SocialSocketActions forwards the
/// messages from the server.
class SocialSocketService : public SocketServiceBase {
 public:
  SocialSocketService() : SocketServiceBase("SocialSocketService") {}

  void OnStart() override { _rest->HostChosen.Add(this, &SocialSocketService::SetConnectionHost); }

  void SetConnectionHost(const std::string& host) { SetUrl("https://" + host + "/socialSocket"); }

  // These methods return false if there is no connection.
  bool SetApplicationFocus(bool isInFocus) { return Send("SetApplicationFocus", isInFocus); }
  bool ConnectToGlobalChat() { return Send("ConnectToGlobalChat"); }
  bool DisconnectFromGlobalChat() { return Send("DisconnectFromGlobalChat"); }
  bool SendTextMessageToGlobalChat(const std::string& text) { return Send("SendTextMessageToGlobalChat", text); }
  bool SendReactionMessageToGlobalChat(const std::string& itemId) {
    return Send("SendReactionMessageToGlobalChat", itemId);
  }

 private:
  Inject<RestService> _rest;
};

}  // namespace client
