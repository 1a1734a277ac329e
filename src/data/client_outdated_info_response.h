#pragma once

#include "engine/json/json.h"

namespace data {

enum class UpdateClientStatus {
  Active = 0,
  SoftUpdate = 1,  // offered
  HardUpdate = 2,  // required
};

/// Opens the place where the new version is.
struct ClientOutdatedButton {
  std::string Text;  // where TextKey has no translation
  std::string TextKey;
  std::string Link;

  JSON(Text, TextKey, Link)
};

/// Tells the player that there is a newer version of this client.
struct ClientOutdatedInfoResponse {
  UpdateClientStatus Status = UpdateClientStatus::Active;
  std::string Title;  // where TitleKey has no translation
  std::string TitleKey;
  std::string Text;  // where TextKey has no translation
  std::string TextKey;
  std::vector<ClientOutdatedButton> Buttons;

  JSON(Status, Title, TitleKey, Text, TextKey, Buttons)
};

}  // namespace data
