#pragma once

#include "engine/json/json.h"

namespace data {

enum class UpdateClientStatus {
  Active = 0,
  SoftUpdate = 1,  // optional
  HardUpdate = 2,  // required
};

/// A button that opens the download page of the new version.
struct ClientOutdatedButton {
  std::string Text;  // fallback if there is no translation
  std::string TextKey;
  std::string Link;

  JSON(Text, TextKey, Link)
};

/// The update status of the client, with a message for the player.
struct ClientOutdatedInfoResponse {
  UpdateClientStatus Status = UpdateClientStatus::Active;
  std::string Title;  // fallback if there is no translation
  std::string TitleKey;
  std::string Text;  // fallback if there is no translation
  std::string TextKey;
  std::vector<ClientOutdatedButton> Buttons;

  JSON(Status, Title, TitleKey, Text, TextKey, Buttons)
};

}  // namespace data
